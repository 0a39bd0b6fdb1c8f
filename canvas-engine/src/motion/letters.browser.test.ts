import { beforeAll, expect, it } from "vitest";
import { FONT } from "../canvas/test-board";
import { CurvedText } from "../lib/curved-text/curved-text";
import { difference } from "../lib/testing";
import { type FabricObject, FabricText, Gradient, Path, Shadow, Textbox, TextPath } from "../model";
import { registerHooks } from "../page/install";
import { canvasOf } from "../util/surface";
import { hasLetters, lettersOf } from "./letters";
import { Stage } from "./stage";

beforeAll(registerHooks);

const look = { left: 40, top: 40, fontSize: 30, fontFamily: FONT, fill: "#000000" };
const gradient = new Gradient({ type: "linear", coords: { x1: 0, y1: 0, x2: 200, y2: 0 }, colorStops: [{ offset: 0, color: "#ff0000" }, { offset: 1, color: "#0000ff" }] });
const outlined = { zunStyles: { strokeLayers: [{ color: "#ff0000", width: 12 }] } };
const outline = { fill: "#ffff00", stroke: "#0000ff", strokeWidth: 6, paintFirst: "stroke" } as const;
const shadow = () => new Shadow({ color: "#008000", offsetX: -12, offsetY: 4 });

function filmed(...objects: FabricObject[]): HTMLCanvasElement {
  const stage = new Stage(undefined, { width: 320, height: 320, enableRetinaScaling: false, renderOnAddRemove: false });
  stage.add(...objects);
  stage.show(objects);
  return stage.getElement();
}

/** Single letters fall on other fractions of a pixel, which nobody sees. */
function small(picture: HTMLCanvasElement): HTMLCanvasElement {
  const [canvas, ctx] = canvasOf(20, 20);
  ctx.imageSmoothingQuality = "high";
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(0, 0, 20, 20);
  ctx.drawImage(picture, 0, 0, 20, 20);
  return canvas;
}

it.each<[string, () => object]>([
  ["in two lines", () => new FabricText("ab\ncd", look)],
  ["below a line of another size", () => new FabricText("ab\ncd\nef", { ...look, styles: { 0: { 0: { fontSize: 60, fill: "#ff0000" } } } })],
  ["centred, wrapped and turned", () => new Textbox("one two three", { ...look, left: 150, width: 120, textAlign: "center", angle: 30, charSpacing: 100 })],
  ["flush right, mirrored and stretched", () => new FabricText("ab\ncdef", { ...look, textAlign: "right", flipX: true, scaleX: 1.5, originX: "center", left: 150 })],
  ["with one gradient over all of it", () => new FabricText("MMMMMM", { ...look, fill: gradient })],
  ["around a circle", () => new CurvedText("abcdef", { ...look, radius: 80, angle: 20, scaleX: 1.2, scaleY: 1.2 })],
  ["around a circle, with a second outline", () => new CurvedText("abcdef", { ...look, radius: 80, ...outlined })],
  ["so close that their outlines meet", () => new FabricText("MMMMMM", { ...look, ...outlined })],
  ["with two outlines that meet", () => new FabricText("MMMMMM", { ...look, ...outline, ...outlined })],
  ["with two outlines and a shadow that falls on the letter before", () => new FabricText("MMMMMM", { ...look, ...outline, ...outlined, shadow: shadow() })],
  ["with a shadow alone", () => new FabricText("MMMMMM", { ...look, shadow: shadow() })],
  ["half transparent, with two outlines", () => new FabricText("MMMMMM", { ...look, ...outline, ...outlined, opacity: 0.5 })],
  ["half transparent, with an outline behind it", () => new FabricText("a b c", { ...look, fontSize: 80, fill: "#00ff00", opacity: 0.5, stroke: "#0000ff", strokeWidth: 8, paintFirst: "stroke" })],
  ["on a path, underlined", () => new TextPath("abcdef", { ...look, top: 100, underline: true, pathAlign: "center", path: new Path("M 0 0 Q 100 100 200 0", { visible: false }) })],
  ["around a path, spaced", () => new TextPath("abcdef", { ...look, top: 100, charSpacing: 300, pathAlign: "center", path: new Path("M 0 0 Q 100 100 200 0", { visible: false }) })],
])("the letters of a text %s stand where the text draws them", (_, make) => {
  const whole = filmed(make() as FabricText);
  const text = make() as FabricText;
  filmed(text);
  const letters = filmed(...lettersOf(text).flat());
  expect(difference(whole, filmed())).toBeGreaterThan(0.005);
  expect(difference(small(whole), small(letters))).toBe(0);
});

it("a text without letters, or with letters that join, moves whole", () => {
  expect(["", " \n", "سلام", "שלום", "ja"].map((text) => hasLetters(new FabricText(text)))).toEqual([false, false, false, false, true]);
});
