import { describe, expect, it, vi } from "vitest";
import { type ElementStyles, FabricImage, type FabricObject, FabricText, Group, Line, Path, Rect, Shadow, StaticCanvas } from "../model";
import { pageOf, surfaceWith } from "../lib/testing";
import { registerHooks } from "../page/install";
import { withProps } from "../util/with-props";
import { stylePasses } from "./layered-style";
import { reachOf } from "./reach";
import { layersOf } from "./style-layers";

registerHooks();

/** A square in the middle of a small page, and the colours along a line from its middle to the right. */
function draw(settings: object, zunStyles: object) {
  const canvas = new StaticCanvas(undefined, { width: 100, height: 100, enableRetinaScaling: false });
  const square = new Rect({ left: 30, top: 30, width: 40, height: 40, strokeWidth: 0, fill: "#0000ff", ...settings });
  square.set({ zunStyles });
  canvas.add(square);
  canvas.renderAll();
  const colorAt = (x: number, y = 50) => [...canvas.getContext().getImageData(x, y, 1, 1).data].join(",");
  return { square, colorAt };
}

function pageWith(object: FabricObject): StaticCanvas {
  const canvas = new StaticCanvas(undefined, { width: 100, height: 100, enableRetinaScaling: false });
  canvas.add(object);
  canvas.renderAll();
  return canvas;
}

const pixel = (canvas: StaticCanvas, x: number, y: number) => [...canvas.getContext().getImageData(x, y, 1, 1).data].join(",");

const red = "255,0,0,255";
const green = "0,255,0,255";
const blue = "0,0,255,255";
const nothing = "0,0,0,0";
const triangle = () => new Path("M 100 400 L 250 100 L 400 400 Z", { stroke: "#ff0000", strokeWidth: 40 });

it("a group shows what its members show beyond their boxes", () => {
  const member = new Rect({ left: -250, top: -100, width: 300, height: 300, strokeWidth: 0, fill: "#0000ff" });
  member.set({ zunStyles: { strokeLayers: [{ color: "#ff0000", width: 20 }] } });
  expect(pixel(pageWith(new Group([member])), 55, 50)).toBe(red);
});

it("a large photo's outline takes no more room than is seen of it: in files, the pixels would be spent on nothing", () => {
  const photo = new FabricImage(surfaceWith(1000, 800, "#0000ff"), { scaleX: 0.1, scaleY: 0.1, strokeWidth: 0 });
  photo.set({ zunStyles: { strokeChecked: true, strokeValue: 40, strokeLayers: [{ color: "#ff0000", width: 100 }] } });
  expect(reachOf(photo)).toBeCloseTo(5);
});

it("strokes lie behind the object, widest lowest, all around its middle", () => {
  const { colorAt } = draw({}, { strokeLayers: [{ color: "#ff0000", width: 8 }, { color: "#00ff00", width: 20 }, { color: "#000000", width: 40, enabled: false }] });
  expect([50, 68, 71, 76, 82].map((x) => colorAt(x))).toEqual([blue, blue, red, green, nothing]);
  expect([17, 22, 27].map((x) => colorAt(x))).toEqual([nothing, green, red]);
});

it("shadows lie behind the object, by offset or by angle and distance", () => {
  const { colorAt } = draw({}, { shadowLayers: [{ color: "#ff0000", x: 10 }, { color: "#00ff00", angle: 90, distance: 10 }] });
  expect([colorAt(75), colorAt(50, 75), colorAt(50)]).toEqual([red, green, blue]);
});

it.each<[string, () => FabricObject]>([
  ["a line", () => new Line([10, 30, 60, 30])],
  ["an open path", () => new Path("M 10 30 L 60 30", { fill: "" })],
  ["a line in a group", () => new Group([new Line([10, 30, 60, 30])])],
])("%s casts all its shadows", (_name, make) => {
  const object = make();
  const line = object instanceof Group ? object.item(0) : object;
  line.set({ stroke: "#0000ff", strokeWidth: 6, shadow: new Shadow({ color: "#ff0000", offsetY: 10 }), zunStyles: { shadowLayers: [{ color: "#00ff00", y: 20 }] } });
  const canvas = pageWith(object);
  const { y } = object.getCenterPoint();
  expect([0, 10, 20].map((below) => pixel(canvas, 35, y + below))).toEqual([blue, red, green]);
});

it.each<[string, object]>([
  ["underlined", { underline: true }],
  ["of which others have a ground of their own", { styles: { 0: { 2: { textBackgroundColor: "#0000ff" } } } }],
])("letters %s cast all their shadows", (_name, look) => {
  const shadows = { shadow: new Shadow({ color: "#ff0000", offsetX: 100 }), zunStyles: { shadowLayers: [{ color: "#00ff00", x: 200 }] } };
  const page = pageOf(300, 60, new FabricText("HHH", { fontSize: 40, strokeWidth: 0, ...shadows, ...look }));
  for (const x of [100, 200]) {
    const aboveTheLine = page.getContext().getImageData(x, 0, 20, 30).data;
    expect(aboveTheLine.some((value) => value > 200)).toBe(true);
  }
});

// Small bitmaps have room to spare.
it.each<[string, () => FabricObject]>([
  ["a triangle", () => triangle()],
  ["a triangle in a group", () => new Group([triangle()])],
  ["a triangle in a group that became smaller", () => new Group([triangle()], { left: 100, top: 100, scaleX: 0.9, scaleY: 0.9 })],
])("an outline keeps the points of %s", (_name, make) => {
  const highest = (object: FabricObject) => {
    const page = new StaticCanvas(undefined, { width: 500, height: 500, enableRetinaScaling: false });
    page.add(object);
    page.renderAll();
    const { data } = page.getContext().getImageData(0, 0, 500, 500);
    return Math.floor(data.findIndex((value, i) => i % 4 === 3 && value > 100) / 2000);
  };
  const whole = make().set({ objectCaching: false });
  if (whole instanceof Group) whole.item(0).set({ objectCaching: false });
  expect(Math.abs(highest(make()) - highest(whole))).toBeLessThan(2);
});

it("members of a group blend with each other, not with its shadows", () => {
  const group = new Group([new Rect({ left: 30, top: 30, width: 40, height: 40, strokeWidth: 0, fill: "#ffff00", globalCompositeOperation: "multiply" })]);
  group.set({ shadow: new Shadow({ color: "#ff0000", offsetX: 10 }), zunStyles: { shadowLayers: [{ color: "#00ff00", x: 20 }] } });
  const canvas = pageWith(group);
  expect([50, 75, 85].map((x) => pixel(canvas, x, 50))).toEqual(["255,255,0,255", red, green]);
});

it("an object is after drawing as it was before, even when a draw fails", () => {
  const { square } = draw({ shadow: new Shadow({ color: "red" }) }, { strokeLayers: [{ width: 8 }], shadowLayers: [{ x: 1 }] });
  const { stroke, fill, shadow, originX, left, objectCaching } = square;
  expect({ stroke, fill, originX, left, objectCaching }).toEqual({ stroke: null, fill: "#0000ff", originX: "left", left: 30, objectCaching: true });
  expect(shadow!.color).toBe("red");
  const failing = () => withProps(square, { fill: "black" }, () => { throw new Error("no"); });
  expect(failing).toThrow("no");
  expect(square.fill).toBe("#0000ff");
});

it("a clipped object shows its layers inside the clip only", () => {
  const clipPath = new Rect({ left: -50, top: -50, width: 75, height: 100 });
  const { colorAt } = draw({ clipPath }, { strokeLayers: [{ color: "#ff0000", width: 20 }] });
  expect([colorAt(22), colorAt(50), colorAt(77)]).toEqual([red, blue, nothing]);
});

it("a picture's further outlines follow its edge, as see-through as they are set", () => {
  const disc = surfaceWith(60, 60, "#0000ff", 20, 20, 20, 20);
  const strokeLayers = [{ color: "#ff0000", width: 10, opacity: 0.5 }, { color: "#00ff00", width: 30 }];
  const picture = new FabricImage(disc, { left: 20, top: 20, strokeWidth: 0 });
  picture.set({ zunStyles: { strokeLayers } });
  const canvas = pageWith(picture);
  const at = (x: number, y = 50) => pixel(canvas, x, y);
  expect([at(50), at(57), at(71), at(78)]).toEqual([blue, blue, green, nothing]);
  expect(at(63)).toMatch(/^12[78],12[78],0,255$/);
});

it("what looks the same is drawn once, wherever it moves; any change shows", () => {
  const square = new Rect({ left: 10, top: 30, width: 20, height: 20, strokeWidth: 0, fill: "#0000ff" });
  square.set({ zunStyles: { strokeLayers: [{ color: "#ff0000", width: 8 }] } });
  const canvas = pageWith(square);
  const draws = vi.spyOn(square, "_render");
  square.set({ left: 60 });
  canvas.renderAll();
  expect([draws.mock.calls.length, pixel(canvas, 20, 40), pixel(canvas, 70, 40), pixel(canvas, 82, 40)]).toEqual([0, nothing, blue, red]);
  const changes: [Partial<FabricObject>, string][] = [
    [{ fill: "#00ff00" }, green],
    [{ scaleX: 0.5 }, "0,255,0,255"],
    [{ zunStyles: { strokeLayers: [{ color: "#0000ff", width: 30 }] } }, green],
  ];
  for (const [change, colour] of changes) {
    square.set(change);
    canvas.renderAll();
    expect(pixel(canvas, 65, 40)).toBe(colour);
  }
  expect(pixel(canvas, 50, 40)).toBe(blue);
});

it("a layer's empty settings count as missing", () => {
  const empty = { color: null, opacity: null, blur: null } as object;
  const zunStyles = { strokeLayers: [{ ...empty, width: 4 }], shadowLayers: [empty] };
  const strokes = [{ color: "#000000", width: 4, opacity: 1 }];
  expect(layersOf({ zunStyles })).toEqual({ strokes, shadows: [{ color: "#000000", blur: 0, opacity: 1, x: 0, y: 0 }] });
});

describe("layers that don't count", () => {
  it.each([{}, { strokeLayers: "none" }, { strokeLayers: [null, { width: 0 }, { width: 3, enabled: false }], shadowLayers: [{ enabled: false }] }])("%o", (zunStyles) => {
    expect(stylePasses({ zunStyles: zunStyles as ElementStyles })).toEqual([]);
  });
});
