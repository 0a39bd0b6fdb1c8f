import { beforeAll, describe, expect, it, vi } from "vitest";
import { openBoard } from "../../canvas/test-board";
import { type ElementStyles, FabricImage, type FabricObject, filters, Group, Pattern, Rect } from "../../model";
import { registerHooks } from "../../page/install";
import { canvasOf } from "../../util/surface";
import { colorAt, difference, pageOf, type Rgba, surfaceWith } from "../testing";
import { pictureEffects } from "./picture-effects";

beforeAll(registerHooks);

const outline: ElementStyles = { strokeChecked: true, strokeValue: 20, strokeColor: "#ff0000" };
const gradient: ElementStyles = { gradientChecked: true, gradientStartColor: "#ff0000", gradientEndColor: "#0000ff" };

/** A green square of 40 in the middle of a transparent picture of 100. */
const picture = (zunStyles: ElementStyles, more = {}) =>
  new FabricImage(surfaceWith(100, 100, "#00ff00", 30, 30, 40, 40), { left: 50, top: 50, zunStyles, ...more });

/** A shape that came from an SVG file. */
const shapeOf = (member: FabricObject, settings = {}) =>
  Object.assign(new Group([member], { left: 60, top: 60, ...settings }), { zunElementType: "shape", zunStyles: outline });

const near = (actual: Rgba, expected: Rgba) => actual.forEach((value, i) => expect(Math.abs(value - expected[i]), `${actual}`).toBeLessThan(10));

describe("effects read from style settings", () => {
  it.each<[string, object, object | null]>([
    ["a list of styles", { zunStyles: [] }, null],
    ["a video clip", { videoSrc: "a.mp4", zunStyles: outline }, null],
    ["an outline without width", { zunStyles: { ...outline, strokeValue: 0 } }, null],
    ["a group that is no shape", { type: "group", zunElementType: "group", zunStyles: outline }, null],
    ["numbers kept as texts", { zunStyles: { ...outline, strokeValue: "4" } }, { gradient: null, stroke: { width: 4, color: "#ff0000" } }],
    [
      "colours and strengths that can't be used",
      { type: "group", zunElementType: "shape", zunStyles: { gradientChecked: true, gradientStartColor: "no colour", gradientOpacity: 1.5 } },
      { gradient: { style: "linear", start: "#000000", middle: "#ff0000", end: "#ffffff", angle: 0, opacity: 1 }, stroke: null },
    ],
  ])("%s", (_name, element, expected) => {
    expect(pictureEffects({ type: "image", ...element })).toEqual(expected);
  });
});

describe("drawing", () => {
  it("lays the gradient over what is opaque, from right to left at no angle", () => {
    const page = pageOf(200, 200, picture(gradient));
    near(colorAt(page, 118, 100), [179, 0, 76, 255]);
    near(colorAt(page, 82, 100), [82, 0, 173, 255]);
    expect(colorAt(page, 60, 100)[3]).toBe(0);
  });

  it("fills a radial gradient's middle with the end colour", () => {
    const page = pageOf(200, 200, picture({ ...gradient, gradientStyle: "radial", gradientAngle: 90 }));
    near(colorAt(page, 100, 100), [0, 0, 255, 255]);
  });

  it("is as opaque at its last pixel as the picture is", () => {
    const third = new FabricImage(surfaceWith(60, 60, "#00ff00"), { left: 0, top: 0, scaleX: 1 / 3, scaleY: 1 / 3, zunStyles: gradient });
    const page = pageOf(40, 40, third);
    expect([colorAt(page, 19, 10)[3], colorAt(page, 10, 19)[3], colorAt(page, 20, 10)[3]]).toEqual([255, 255, 0]);
  });

  it("covers the picture's last pixel, too, where that ends within it", () => {
    const white = new FabricImage(surfaceWith(40, 40, "#ffffff"), { left: 10.5, top: 10.5, zunStyles: { ...gradient, gradientEndColor: "#ff0000" } });
    const [red, green] = colorAt(pageOf(60, 60, white), 50, 30);
    expect([red, green]).toEqual([255, 0]);
  });

  it("draws an outline that reaches half its width, without gaps, and beyond the box", () => {
    const page = pageOf(200, 200, picture(outline));
    for (const distance of [2, 5, 8]) near(colorAt(page, 120 + distance, 100), [255, 0, 0, 255]);
    expect(colorAt(page, 133, 100)[3]).toBe(0);
    near(colorAt(page, 100, 100), [0, 255, 0, 255]);
    const full = pageOf(200, 200, new FabricImage(surfaceWith(100, 100, "#00ff00"), { left: 50, top: 50, zunStyles: outline }));
    near(colorAt(full, 44, 100), [255, 0, 0, 255]);
  });

  it("draws a scaled shape with its whole outline", () => {
    const shape = shapeOf(new Rect({ width: 40, height: 40, fill: "#00ff00", strokeWidth: 0 }), { scaleX: 2, scaleY: 2 });
    const page = pageOf(200, 200, shape);
    near(colorAt(page, 42, 100), [255, 0, 0, 255]);
    near(colorAt(page, 100, 100), [0, 255, 0, 255]);
  });
});

it.each<[string, () => FabricObject]>([
  ["picture", () => new FabricImage(surfaceWith(300, 300, "#00ff00"), { left: 50, top: 50, zunStyles: outline })],
  ["drawing", () => shapeOf(new Rect({ width: 300, height: 300, fill: "#00ff00", strokeWidth: 0 }), { left: 50, top: 50 })],
])("the outline of a masked %s is whole, however large that is", (_name, make) => {
  const object = make();
  object.clipPath = new Rect({ left: -200, top: -200, width: 400, height: 400, strokeWidth: 0 });
  const page = pageOf(400, 400, object);
  for (const x of [42, 357]) near(colorAt(page, x, 200), [255, 0, 0, 255]);
});

describe("on the board", () => {
  const striped = async (zunStyles: ElementStyles, more = {}) => {
    const canvas = await openBoard({ zoom: 0.7 });
    const [stripes, ctx] = canvasOf(90, 60);
    for (let x = 0; x < 90; x += 6) ctx.fillRect(x, 0, 3, 60);
    const object = new FabricImage(stripes, { left: 70.3, top: 40.6, zunStyles, ...more });
    canvas.add(object);
    canvas.renderAll();
    return { canvas, object };
  };

  it.each<[string, ElementStyles, object?]>([
    ["a gradient", { ...gradient, gradientOpacity: 0 }],
    ["an outline, mirrored and stretched", { ...outline, strokeOpacity: 0 }, { flipX: true, scaleY: 0.8 }],
    ["an outline, turned", { ...outline, strokeOpacity: 0 }, { angle: 20 }],
  ])("a picture with %s is as sharp as without, also once it was moved by parts of a pixel", async (_name, zunStyles, more) => {
    const { canvas, object } = await striped(zunStyles, more);
    object.set({ left: 100.7, top: 51.1 });
    const shown = () => {
      canvas.renderAll();
      const [copy, onto] = canvasOf(420, 280);
      onto.drawImage(canvas.getElement(), 0, 0);
      return copy;
    };
    const withEffects = shown();
    object.zunStyles = {};
    expect(difference(withEffects, shown())).toBeLessThan(0.001);
  });

  it.each<[string, object, boolean]>([
    ["until it rests", {}, true],
    ["also at rest if that would take seconds", { scaleX: 30, scaleY: 30 }, false],
  ])("a nudged picture keeps its outline, which takes long to make, %s", async (_name, more, isMadeAnew) => {
    const { canvas, object } = await striped(outline, more);
    const draw = vi.spyOn(CanvasRenderingContext2D.prototype, "drawImage");
    const drawingsAt = (left: number, zunIsChanging: boolean) => {
      Object.assign(canvas, { zunIsChanging });
      object.set({ left });
      draw.mockClear();
      canvas.renderAll();
      return draw.mock.calls.length;
    };
    const steps = [71.3, 72.3, 73.3].map((left) => drawingsAt(left, true));
    const rest = drawingsAt(73.3, false);
    draw.mockRestore();
    expect(Math.max(...steps.slice(1))).toBeLessThan(5);
    expect(rest > 16).toBe(isMadeAnew);
  });
});

describe("the finished bitmap", () => {
  const isMadeAnew = (object: FabricObject, change: () => void) => {
    const page = object.canvas ?? pageOf(200, 200, object);
    const bitmap = () => {
      const draw = vi.spyOn(page.getContext(), "drawImage");
      page.renderAll();
      return draw.mock.lastCall![0];
    };
    const before = bitmap();
    change();
    return bitmap() !== before;
  };

  it("serves until the picture, its effects or its size on the screen change", () => {
    const object = picture(outline);
    expect(isMadeAnew(object, () => object.set({ left: 10 }))).toBe(false);
    expect(isMadeAnew(object, () => object.canvas!.setZoom(0.5))).toBe(true);
    expect(isMadeAnew(object, () => (object.zunStyles = { ...outline, strokeColor: "blue" }))).toBe(true);
    expect(isMadeAnew(object, () => object.setElement(surfaceWith(100, 100, "blue")))).toBe(true);
  });

  it("follows a filter whose value changes", () => {
    const brightness = new filters.Brightness({ brightness: -1 });
    const object = picture(outline, { filters: [brightness] });
    const page = pageOf(200, 200, object);
    near(colorAt(page, 100, 100), [0, 0, 0, 255]);
    brightness.brightness = 0.5;
    object.applyFilters();
    page.renderAll();
    near(colorAt(page, 100, 100), [128, 255, 128, 255]);
  });

  it("follows the members of a shape", () => {
    const member = new Rect({ width: 40, height: 40, fill: "green" });
    const shape = shapeOf(new Group([member]));
    expect(isMadeAnew(shape, () => member.set({ left: 5 }))).toBe(true);
    expect(isMadeAnew(shape, () => member.set({ stroke: "red" }))).toBe(true);
    expect(isMadeAnew(shape, () => {})).toBe(false);
  });
});

it("paints a stroke's picture at its own size on a scaled element", () => {
  const stripes = surfaceWith(20, 20, "#ff0000", 0, 0, 10, 20);
  const stroke = new Pattern({ source: stripes, repeat: "repeat" });
  for (const strokeUniform of [true, false]) {
    const rect = new Rect({ left: 0, top: 0, width: 50, height: 50, scaleX: 4, scaleY: 2, fill: "", stroke, strokeWidth: 20, strokeUniform, objectCaching: false });
    const page = pageOf(300, 300, rect);
    let changes = 0;
    for (let x = 41; x <= 160; x++) if (colorAt(page, x, 8)[3] > 128 !== colorAt(page, x - 1, 8)[3] > 128) changes++;
    expect(changes).toBe(12);
  }
});
