import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { drag, handle, openBoard, press } from "../../canvas/test-board";
import { ActiveSelection, type Canvas, type ElementRecord, FabricImage, filters, Rect, reviveObject, Shadow, Textbox } from "../../model";
import { registerHooks } from "../../page/install";
import { colorAt, difference, pageOf, surfaceWith } from "../testing";
import { ImagePattern } from "./image-pattern";
import { flag } from "./test-flag";
import { TextboxPattern } from "./textbox-pattern";

beforeAll(registerHooks);

describe("stored", () => {
  const record = (settings: object = {}): ElementRecord => ({
    ...{ type: "imagePattern", src: flag(30, 20).toDataURL(), left: 90, top: 60, width: 30, height: 20, strokeWidth: 0 },
    ...settings,
  });
  const revive = async (settings: object) => (await reviveObject(record(settings))) as ImagePattern;

  it("a picture shows its filters on every tile and keeps its own file", async () => {
    const pattern = await revive({ filters: [{ type: "Invert" }], imagePatternAngle: 12 });
    const page = pageOf(200, 140, pattern);
    for (const x of [5, 95, 185]) expect(colorAt(page, x, 75)).toEqual([0, 255, 255, 255]);
    const stored = pattern.toObject();
    expect(stored).toMatchObject({ type: "imagePattern", src: record().src, imagePatternAngle: 12, imagePatternVerticalOffset: 0, filters: [{ type: "Invert" }] });
    expect(stored).not.toHaveProperty("imagePatternRect");
  });

  it("a pattern fills the group that it belongs to, and keeps its place there", async () => {
    const group = await reviveObject({ type: "group", left: 50, top: 40, width: 100, height: 60, strokeWidth: 0, objects: [record({ left: -15, top: -10 })] });
    const before = JSON.stringify(group);
    const page = pageOf(200, 140, group);
    expect([5, 60, 140, 195].map((x) => colorAt(page, x, 70)[3])).toEqual([0, 255, 255, 0]);
    expect(JSON.stringify(group)).toBe(before);
  });

  it("a pattern rectangle stands for the tile's box, and is written back", async () => {
    const imagePatternRect = { type: "rect", id: "r", left: 80, top: 50, width: 50, height: 40, strokeWidth: 0 };
    const pattern = await revive({ imagePatternRect });
    const page = pageOf(200, 140, pattern);
    expect([95, 125, 145, 175].map((x) => colorAt(page, x, 75)[3])).toEqual([255, 0, 255, 0]);
    expect(pattern.toObject()).toMatchObject({ imagePatternRect });
  });
});

describe("turned into a pattern and back", () => {
  const shadow = new Shadow({ color: "#000000", blur: 3 });

  it("a picture keeps its filters, and gives up its shadow to whoever puts the pattern in its place", async () => {
    const picture = new FabricImage(flag(30, 20), { left: 20, scaleX: 2, shadow, filters: [new filters.Invert(), new filters.Brightness({ brightness: 0.2 })] });
    picture.id = "old";
    const pattern = await picture.toImagePattern();
    expect(pattern).toMatchObject({ type: "imagePattern", left: 20, scaleX: 2, shadow: null });
    expect(pattern.filters.map(({ type }) => type)).toEqual(["Invert", "Brightness"]);
    pattern.set({ imagePatternHorizontalSpacing: 40, shadow });
    const again = await pattern.toImage();
    expect(again.toObject()).not.toHaveProperty("imagePatternHorizontalSpacing");
    expect(difference(pageOf(99, 99, again).getElement(), pageOf(99, 99, picture).getElement())).toBe(0);
    expect(new Set([picture.id, pattern.id, again.id]).size).toBe(3);
  });

  it("a text box keeps its shadow and its letters' styles", () => {
    const text = new Textbox("Hi", { width: 60, shadow, styles: { 0: { 0: { fill: "blue" } } } });
    const kept = { text: "Hi", width: 60, shadow, styles: text.styles };
    const pattern = text.toTextboxPattern();
    expect(pattern).toMatchObject({ type: "textboxPattern", ...kept });
    pattern.set({ imagePatternHorizontalSpacing: 40 });
    const again = pattern.toTextboxFromPattern();
    expect(again).toMatchObject({ type: "textbox", ...kept });
    expect(again.toTextboxPattern().imagePatternHorizontalSpacing).toBe(0);
  });
});

describe("on the board", () => {
  let canvas: Canvas;
  beforeEach(async () => {
    canvas = await openBoard();
  });

  const place = <P extends ImagePattern | TextboxPattern>(pattern: P): P => {
    canvas.add(pattern);
    canvas.renderAll();
    return pattern;
  };
  /** Flags of 60 by 40; one stands in the middle of the page of 600 by 400. */
  const flags = (settings: ConstructorParameters<typeof ImagePattern>[1] = {}) => place(new ImagePattern(flag(60, 40), { left: 270, top: 180, strokeWidth: 0, ...settings }));

  it("a pattern is found by any of its tiles, and not between them", async () => {
    const pattern = flags({ perPixelTargetFind: true, imagePatternHorizontalSpacing: 100 });
    await press(canvas, { x: 180, y: 120 });
    expect(canvas.getActiveObject()).toBe(pattern);
    await press(canvas, { x: 240, y: 120 });
    expect(canvas.getActiveObject()).toBeUndefined();
  });

  it("tiles follow a drag and a handle, and cover the page wherever the pattern is dragged", async () => {
    const pattern = flags();
    const reds = () => [15, 35, 45].map((x) => colorAt(canvas.getElement(), x, 35)[0]);
    expect(reds()).toEqual([0, 255, 255]);
    await drag(canvas, { x: 300, y: 205 }, { x: 340, y: 205 });
    expect(reds()).toEqual([255, 255, 0]);

    const corner = handle(pattern, "br");
    await drag(canvas, corner, { x: corner.x + 60, y: corner.y + 40 });
    expect(pattern.scaleX).toBeCloseTo(2, 0);

    canvas.setZoom(0.5);
    const { x, y } = pattern.getCenterPoint().transform(canvas.viewportTransform);
    canvas.setDimensions({ width: 300, height: 200 });
    await drag(canvas, { x, y: y + 5 }, { x: 299, y: y + 5 });
    await drag(canvas, { x: 299, y: y + 5 }, { x: 599, y: y + 5 });
    expect(pattern.getCenterPoint().x).toBeLessThanOrEqual(600 + pattern.getScaledWidth() / 2);
    expect(colorAt(canvas.getElement(), 5, 100)[3] + colorAt(canvas.getElement(), 5, 110)[3]).toBeGreaterThan(0);
  });

  const gaps = { imagePatternHorizontalSpacing: 17, imagePatternVerticalSpacing: 17 };

  it.each<[string, object]>([
    ["touch", { zunStyles: { strokeChecked: true, strokeValue: 6 } }],
    ["stand apart", { ...gaps, zunStyles: { shadowLayers: [{ x: 5, y: 5, blur: 3 }] } }],
  ])("tiles that %s share the bitmap of their outline or shadow, which is kept", (_name, settings) => {
    flags({ scaleX: 0.71, scaleY: 0.71, ...settings });
    const make = vi.spyOn(document, "createElement");
    canvas.renderAll();
    expect(make).not.toHaveBeenCalled();
    make.mockRestore();
  });

  it("tiles with a shadow are as sharp as without", () => {
    const stripes = surfaceWith(60, 40, "#ffffff");
    const ctx = stripes.getContext("2d")!;
    ctx.fillStyle = "#0000ff";
    for (let x = 0; x < 60; x += 6) ctx.fillRect(x, 0, 3, 40);
    const pattern = place(new ImagePattern(stripes, { left: 270, top: 180, strokeWidth: 0, scaleX: 0.71, ...gaps }));
    const plain = canvas.toCanvasElement();
    pattern.zunStyles = { shadowLayers: [{ x: 5, y: 5, opacity: 0 }] };
    expect(difference(plain, canvas.toCanvasElement())).toBeLessThan(0.1);
  });

  it("a pattern looks the same selected with others", () => {
    const pattern = flags({ angle: 20, scaleX: 1.5, imagePatternVerticalOffset: 30 });
    const other = new Rect({ left: 10, top: 10, width: 50, height: 5, angle: 10 });
    canvas.add(other);
    const before = canvas.toCanvasElement();
    canvas.setActiveObject(new ActiveSelection([pattern, other], { canvas }));
    expect(difference(canvas.toCanvasElement(), before)).toBeLessThan(0.001);
  });

  it("every tile of a text shows what is typed, and only the text's own box takes the caret", async () => {
    const text = place(new TextboxPattern("H", { left: 250, top: 160, width: 80, fontSize: 60, fontFamily: "monospace", fill: "#ff0000" }));
    const ink = () => canvas.getContext().getImageData(0, 0, 200, 400).data.filter((value, i) => i % 4 === 3 && value > 128).length;
    const before = ink();
    await press(canvas, { x: 250 - 80 + 6, y: text.getCenterPoint().y });
    expect(canvas.getActiveObject()).toBe(text);
    text.enterEditing();
    text.selectAll();
    await userEvent.keyboard("HH");
    canvas.renderAll();
    expect(ink()).toBeGreaterThan(1.5 * before);
    await press(canvas, { x: 30, y: 30 });
    expect(text.isEditing).toBe(false);
  });

  it("a pattern that leaves takes its listeners along", () => {
    const listeners = () => Object.values(canvas["__eventListeners"] as Record<string, unknown[]>).flat().length;
    const before = listeners();
    const pattern = flags();
    expect(listeners()).toBeGreaterThan(before);
    canvas.remove(pattern);
    expect(listeners()).toBe(before);
  });

  it("a pattern rectangle shows while its pattern is selected, but in no picture of the board", () => {
    const imagePatternRect = new Rect({ left: 260, top: 170, width: 80, height: 60 });
    canvas.setActiveObject(flags({ imagePatternRect }));
    canvas.renderAll();
    const besideTheFlag = [canvas.getElement(), canvas.toCanvasElement()].map((page) => colorAt(page, 335, 200)[3]);
    expect(besideTheFlag).toEqual([255, 0]);
  });

  it("patterns with rectangles move together", async () => {
    const tile = () => new Rect({ left: 260, top: 170, width: 80, height: 60 });
    const [other, pattern] = [flags({ imagePatternRect: tile(), left: 100 }), flags({ imagePatternRect: tile() })];
    await drag(canvas, { x: 300, y: 205 }, { x: 350, y: 235 });
    const moved = pattern.left - 270;
    expect(moved).toBeGreaterThan(30);
    expect(other.left - 100).toBeCloseTo(moved);
    expect([pattern, other].map(({ imagePatternRect }) => imagePatternRect!.left - 260 - moved)).toEqual([expect.closeTo(0), expect.closeTo(0)]);
  });
});

it.each([
  [8, 0.1],
  [50, 0.02],
  [150, 0.01],
  [300, 0],
])("a text pattern %i wide can be scaled down to %f", (width, limit) => {
  const pattern = new TextboxPattern("", { width, minWidth: 1, fontSize: 4 });
  pattern.reCreateObjects();
  expect(pattern.minScaleLimit).toBe(limit);
});
