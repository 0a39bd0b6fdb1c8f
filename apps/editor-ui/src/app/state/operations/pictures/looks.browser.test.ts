import { model } from "@wenucraft/canvas-engine";
import { afterEach, beforeEach, describe, expect, test } from "vitest";
import type { AdjustmentsPatch } from "../../canvas-bridge";
import { openDesign, shape, words } from "../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

let open: Open;
afterEach(() => open.close());

function file(width: number, height: number): string {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  canvas.getContext("2d")!.fillRect(0, 0, width, height);
  return canvas.toDataURL();
}
const photo = (id = "photo", more: object = {}) =>
  shape(id, { type: "image", src: file(200, 100), width: 200, height: 100, left: 100, top: 100, zunElementType: "image", zunMineType: "image/png", filters: [], ...more });
const picture = (id = "photo") => open.object(id) as model.FabricImage;
const texture = { url: file(100, 100), name: "Paper.png", mime: "image/png" };

describe("adjustments", () => {
  const types = () => picture().filters.map(({ type }) => type);
  const adjust = (...patches: AdjustmentsPatch[]) => patches.forEach((patch) => open.bridge.setAdjustments(patch));
  beforeEach(async () => {
    open = await openDesign([{ elements: [photo("photo", { filters: [{ type: "Gamma", gamma: [1, 2, 1] }] })] }]);
    open.bridge.selectLayer("photo");
  });

  test("stand in one order, whichever was set first, around what the design brought", async () => {
    adjust({ outline: { on: true } }, { tint: { on: true, mode: "screen" } }, { sepia: true }, { hue: 0.5 }, { brightness: 0.3 });
    await open.bridge.setBlendImage(texture);
    expect(types()).toEqual(["Brightness", "HueRotation", "Sepia", "Gamma", "BlendImage", "BlendColor", "ImageStroke"]);
    expect(picture().zunStyles).toMatchObject({ brightnessChecked: true, brightnessValue: 0.3, rotationValue: 0.5, sepiaChecked: true, blendColorMode: "screen", imageStrokeChecked: true });
    expect(open.bridge.selection()!.adjustments).toMatchObject({ other: ["Gamma"], blend: { on: true, mode: "multiply", scale: 1 } });
    adjust({ brightness: 0 }, { hue: 0 });
    expect(types()).toEqual(["Sepia", "Gamma", "BlendImage", "BlendColor", "ImageStroke"]);
  });

  test("that are off keep their values, also after a reset and after undo", async () => {
    adjust({ tint: { on: true, mode: "screen", color: "#123456" } }, { outline: { on: true, width: 20 } }, { contrast: 0.2 });
    await open.bridge.setBlendImage(texture);
    open.bridge.resetAdjustments();
    expect(types()).toEqual(["Gamma", "BlendImage"]);
    await open.bridge.undo();
    expect(types()).toHaveLength(5);
    await open.bridge.redo();
    open.bridge.selectLayer("photo");
    adjust({ tint: { on: true } }, { outline: { on: true } });
    expect(open.bridge.selection()!.adjustments).toMatchObject({ tint: { mode: "screen", color: "#123456" }, outline: { width: 20 }, contrast: 0 });
  });

  test("change live without an undo step until the slider is released", () => {
    open.bridge.setAdjustments({ blur: 0.1 }, false);
    open.bridge.setAdjustments({ blur: 0.2 }, false);
    expect([open.bridge.canUndo(), open.bridge.dirty()]).toEqual([false, true]);
    adjust({ blur: 0.2 });
    expect(open.bridge.canUndo()).toBe(true);
  });

  /** The sides of what is seen of the photo, in shares of the picture that is blended in. */
  const shown = () => {
    const { image } = picture().filters.find(({ type }) => type === "BlendImage") as unknown as { image: model.FabricImage };
    const { width, height } = picture()._originalElement as HTMLImageElement;
    const { cropX, cropY, width: w, height: h } = picture();
    const across = (x: number) => x / width / image.scaleX - image.left / image.width;
    const down = (y: number) => y / height / image.scaleY - image.top / image.height;
    return [across(cropX), down(cropY), across(cropX + w), down(cropY + h)].map((share) => Math.round(share * 1000) / 1000);
  };

  test("a blended picture is resized and moved within the corner that a crop shows", async () => {
    open.bridge.setCrop({ x: 180, y: 80, width: 20, height: 20 });
    await open.bridge.setBlendImage(texture);
    open.bridge.setBlendOptions({ scale: 2 });
    expect(shown()).toEqual([0, 0, 0.5, 0.5]);
    open.bridge.setBlendOptions({ left: -20 });
    expect(shown()).toEqual([0.2, 0, 0.7, 0.5]);
    expect(open.bridge.selection()!.adjustments!.blend).toMatchObject({ left: -20, top: 0, width: 100 });
  });

  test("a blended picture covers what a crop shows, and goes on doing so over another photo", async () => {
    open.bridge.setCrop({ x: 100, y: 0, width: 100, height: 50 });
    await open.bridge.setBlendImage(texture);
    expect(shown()).toEqual([-0.5, 0, 1.5, 1]);
    await open.bridge.replaceImage({ ...texture, url: file(300, 100) });
    expect(shown()).toEqual([-1, 0, 2, 1]);
    open.bridge.setBlendOptions({ mode: "mask", scale: 1.5 });
    expect(picture().zunStyles).toMatchObject({ blendImageMode: "mask", blendImageScale: 1.5 });
    await expect(open.bridge.setBlendImage({ ...texture, url: "data:image/png;base64,AAAA" })).rejects.toThrow("could not load the image");
    open.bridge.removeBlendImage();
    expect(types()).toEqual(["Gamma"]);
  });
});

describe("masks", () => {
  const mask = () => open.bridge.selection()!.mask;
  const order = () => open.canvas.getObjects().map(({ id }) => id).join(" ");
  beforeEach(async () => {
    open = await openDesign([{ elements: [photo("a", { angle: 90 }), words("text", "Tea", { left: 20, top: 20 }), shape("star", { left: 300, top: 200 }), photo("b")] }]);
  });

  test("a picture fills a text, follows it, and gives its place to another", async () => {
    const { bridge } = open;
    bridge.selectLayer("text");
    expect(mask()).toEqual({ role: "mask", filled: null, inverted: false, images: [{ id: "a", name: "a" }, { id: "b", name: "b" }] });
    await bridge.maskImage("text", "a");
    expect(order()).toBe("text a star b");
    expect(mask()).toMatchObject({ role: "image", clippedTo: { id: "text", name: "Tea" } });
    const [box, covered] = [open.object("a").getBoundingRect(), open.object("text").getBoundingRect()];
    expect(box.left).toBeLessThanOrEqual(covered.left + 0.01);
    expect(box.top + box.height).toBeGreaterThanOrEqual(covered.top + covered.height - 0.01);

    bridge.selectLayer("text");
    bridge.nudge(30, 10);
    expect(open.object("a").clipPath!.getCenterPoint().distanceFrom(open.object("text").getCenterPoint())).toBeCloseTo(0);
    await bridge.maskImage("text", "b");
    expect(order()).toBe("text b a star");
    expect(open.object("a").clipPath).toBeUndefined();
    bridge.selectLayer("star");
    expect(mask()).toMatchObject({ images: [{ id: "a" }] });
  });

  test("a picture takes its mask along in the order of layers, in place of vanishing behind it", async () => {
    const { bridge } = open;
    await bridge.maskImage("star", "b");
    const moves = [
      () => bridge.order("bring_backward"), () => bridge.moveLayer("b", false), () => bridge.order("bring_to_front"),
      () => bridge.moveLayerTo("b", 0), () => bridge.moveLayerTo("b", 3), () => bridge.order("bring_backward"),
    ];
    expect(moves.map((move) => (move(), order()))).toEqual(["a star b text", "star b a text", "a text star b", "star b a text", "a text star b", "a star b text"]);
    // As in designs from before.
    bridge.moveLayer("star", true);
    bridge.order("bring_to_front");
    expect(order()).toBe("a text star b");
  });

  test.each(["star", "a"])("an inverted shape shows again when its picture is released from %s", async (side) => {
    const { bridge } = open;
    await bridge.maskImage("star", "a");
    bridge.setMaskInverted("star", true);
    expect([open.object("star").opacity, open.object("a").clipPath!.inverted]).toEqual([0, true]);
    bridge.releaseMask(side);
    expect([open.object("star").opacity, open.object("a").clipPath]).toEqual([1, undefined]);
    await bridge.undo();
    expect(open.object("a").clipPath).toMatchObject({ inverted: true });
  });

  test("a mask holds its picture also while that lies in a group", async () => {
    const { bridge, canvas } = open;
    await bridge.maskImage("star", "a");
    const held = open.object("a");
    canvas.setActiveObject(new model.ActiveSelection([held, open.object("b")], { canvas }));
    bridge.group();
    bridge.selectLayer("star");
    expect(mask()).toMatchObject({ filled: { id: "a" } });
    bridge.setMaskInverted("star", true);
    expect(held.clipPath).toMatchObject({ inverted: true });
    bridge.releaseMask("star");
    expect([open.object("star").opacity, held.clipPath]).toEqual([1, undefined]);
  });

  test.each([0, 30])("one photo after the other fills the mask, and is no larger than that, turned by %i°", async (angle) => {
    const { bridge } = open;
    await bridge.maskImage("star", "b");
    for (const object of [picture("b"), picture("b").clipPath!]) object.rotate(angle);
    const centre = picture("b").getCenterPoint();
    const size = () => [picture("b").getScaledWidth(), picture("b").getScaledHeight()].map(Math.round);
    expect(size()).toEqual([80, 40]);
    for (const [width, height, filling] of [[50, 200, [40, 160]], [200, 100, [80, 40]]] as const) {
      await bridge.replaceImage({ ...texture, url: file(width, height) });
      expect(size()).toEqual(filling);
      expect(picture("b").getCenterPoint().distanceFrom(centre)).toBeCloseTo(0);
    }
    // One of the same shape, such as the same photo brightened elsewhere, shows the part that was chosen.
    picture("b").set({ scaleX: 0.8, scaleY: 0.8 });
    await bridge.replaceImage({ ...texture, url: file(400, 200) });
    expect(size()).toEqual([160, 80]);
  });

  test.each<[string, number, (bridge: typeof open.bridge) => Promise<void>]>([
    ["duplicated", 6, (bridge) => bridge.duplicate()],
    ["copied", 6, (bridge) => (bridge.copy(), bridge.paste())],
    ["cut", 4, (bridge) => (bridge.cut(), bridge.paste())],
  ])("a picture that is %s brings its mask", async (_how, count, copy) => {
    await open.bridge.maskImage("star", "a");
    await copy(open.bridge);
    const page = open.canvas.getObjects();
    const [mask, picture] = page.slice(-2);
    expect([page.length, picture?.clipPath?.id]).toEqual([count, mask.id]);
  });

  test("neither side is lost when the other is deleted", async () => {
    const { bridge } = open;
    await bridge.maskImage("star", "a");
    bridge.setMaskInverted("star", true);
    bridge.selectLayer("a");
    bridge.deleteSelected();
    expect(open.object("star").opacity).toBe(1);
    await bridge.maskImage("star", "b");
    bridge.selectLayer("star");
    bridge.deleteSelected();
    bridge.selectLayer("b");
    expect(mask()).toMatchObject({ role: "image", clippedTo: { id: "star", name: "star" } });
    bridge.releaseMask("b");
    expect(open.object("b").clipPath).toBeUndefined();
  });

  test("another shape in a mask's place cuts its picture anew", async () => {
    const { bridge } = open;
    await bridge.maskImage("star", "a");
    bridge.setMaskInverted("star", true);
    bridge.selectLayer("star");
    await bridge.replaceShape({ id: "diamond", name: "Diamond", d: "M 50 0 L 100 50 L 50 100 L 0 50 Z" });
    expect(open.object("a").clipPath).toMatchObject({ id: "star", type: "path", inverted: true });
  });
});

describe("patterns", () => {
  const pattern = () => open.bridge.selection()!.pattern;

  test("a picture is repeated and made one again in its own place, with its shadow", async () => {
    const shadow = { color: "#000000", blur: 5, offsetX: 3, offsetY: 3 };
    open = await openDesign([{ elements: [shape("below"), photo("photo", { shadow, filters: [{ type: "Sepia" }] }), shape("above")] }]);
    const { bridge } = open;
    bridge.selectLayer("photo");
    await bridge.setPattern(true);
    expect(pattern()).toMatchObject({ on: true, kind: "image", hSpacing: 0, tileSize: 100, proportion: 0.5 });
    bridge.setPatternLayout({ hOffset: 50, hSpacing: 12.5 });
    bridge.setPatternAngle(30);
    const centre = open.object("photo").getCenterPoint();
    bridge.setPatternTileSize(50);
    expect(pattern()).toMatchObject({ hOffset: 50, hSpacing: 12.5, angle: 30, tileSize: 50 });
    expect(open.object("photo").getCenterPoint().distanceFrom(centre)).toBeCloseTo(0);
    bridge.setPatternTileSize(0);
    expect(pattern()!.tileSize).toBe(1);
    await bridge.setPattern(false);
    expect(open.canvas.getObjects().map(({ id, type }) => `${id} ${type}`)).toEqual(["below rect", "photo image", "above rect"]);
    expect(open.object("photo").shadow).toMatchObject(shadow);
    expect(picture().filters).toHaveLength(1);
  });

  test("a text box is repeated while it is being typed; curves and clips are not", async () => {
    open = await openDesign([{ elements: [words("text", "Tea"), photo("clip", { videoSrc: "data:video/mp4,", videoTime: 0 })] }]);
    open.bridge.selectLayer("text");
    (open.object("text") as model.Textbox).enterEditing();
    await open.bridge.setPattern(true);
    expect(open.object("text").type).toBe("textboxPattern");
    await open.bridge.setPattern(false);
    expect(open.object("text")).toMatchObject({ type: "textbox", text: "Tea" });
    open.bridge.setCurved(true);
    expect(pattern()).toBeNull();
  });

  test("columns stay shifted by the same part of a tile whatever its text becomes", async () => {
    open = await openDesign([{ elements: [words("text", "Tea\nand cake")] }]);
    const { bridge } = open;
    bridge.selectLayer("text");
    await bridge.setPattern(true);
    bridge.setPatternLayout({ vOffset: 50 * pattern()!.proportion });
    const shift = () => pattern()!.vOffset / pattern()!.proportion;
    const before = pattern()!.proportion;
    bridge.applyEach({ fontSize: 60 });
    expect(pattern()!.proportion).not.toBe(before);
    expect(shift()).toBeCloseTo(50);
    const text = open.object("text") as model.Textbox;
    text.enterEditing();
    text.set({ text: "Tea\nand\ncake" });
    open.canvas.fire("text:changed", { target: text as never });
    expect(shift()).toBeCloseTo(50);
  });
});

describe("colours of drawings", () => {
  const svg = (colour: string) => `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"><rect width="9" height="9" fill="${colour}"/><rect x="9" width="9" height="9" fill="#00FF00"/></svg>`)}`;
  const colours = () => open.bridge.selection()!.svg!.colors;

  test("colours tried on a shape pass over its other parts", async () => {
    const part = (fill: string) => ({ type: "rect", width: 10, height: 10, fill });
    open = await openDesign([{ elements: [{ type: "group", id: "star", left: 0, top: 0, zunElementType: "shape", objects: [part("#ff0000"), part("#000000"), part("rgb(255, 0, 0)")] }] }]);
    const { bridge } = open;
    bridge.selectLayer("star");
    expect(colours()).toEqual(["#ff0000", "#000000"]);
    for (const colour of ["#880000", "#000000", "#000088"]) bridge.setShapeColor("#ff0000", colour, false);
    bridge.setShapeColor("#ff0000", "#0000ff");
    expect(colours()).toEqual(["#0000ff", "#000000"]);
    await bridge.undo();
    bridge.selectLayer("star");
    expect(colours()).toEqual(["#ff0000", "#000000"]);
  });

  test("a shape's outline keeps its new colour, and how faint it is, when it gets wider", async () => {
    open = await openDesign([{ elements: [shape("it")] }]);
    const { bridge, object } = open;
    bridge.selectLayer("it");
    bridge.setStroke({ on: true });
    bridge.setStrokeAt(0, { opacity: 0.5 });
    bridge.setShapeColor("#000000", "#ff0000");
    bridge.setStroke({ width: 8 });
    expect(object("it").stroke).toBe("rgba(255, 0, 0, 0.5)");
  });

  test("an SVG picture is recoloured by copies of its file, one after another, and keeps its crop", async () => {
    const stored: string[] = [];
    const addAssetBytes = async (_design: string, bytes: Uint8Array) => {
      stored.push(new TextDecoder().decode(bytes));
      return { ref: "", url: `data:image/svg+xml,${encodeURIComponent(stored.at(-1)!)}`, shared: false };
    };
    open = await openDesign([{ elements: [photo("photo", { src: svg("#f00"), width: 10, height: 10, cropX: 5, scaleX: 3, scaleY: 3 })] }], { addAssetBytes });
    const { bridge } = open;
    bridge.selectLayer("photo");
    await bridge.loadSvgImage();
    expect(colours()).toEqual(["#ff0000", "#00ff00"]);
    // The list still shows the old colour when the same one is picked again.
    expect(await Promise.all([bridge.recolourSvg("#ff0000", "#0000ff"), bridge.recolourSvg("#00ff00", "#ffff00"), bridge.recolourSvg("#ff0000", "#ff00ff")])).toEqual([true, true, true]);
    expect(colours()).toEqual(["#ff00ff", "#ffff00"]);
    expect(picture()).toMatchObject({ cropX: 5, width: 10, scaleX: 3, zunColors: ["#FF00FF", "#FFFF00"] });
    expect(stored).toHaveLength(3);
  });

  test("a copy that doesn't load leaves the picture as it was", async () => {
    const addAssetBytes = async () => ({ ref: "", url: "data:image/svg+xml,none", shared: false });
    open = await openDesign([{ elements: [photo("photo", { src: svg("#f00"), width: 20, height: 10 })] }], { addAssetBytes });
    open.bridge.selectLayer("photo");
    await expect(open.bridge.recolourSvg("#ff0000", "#0000ff")).rejects.toThrow();
    expect([picture().getSrc(), open.bridge.canUndo()]).toEqual([svg("#f00"), false]);
  });
});
