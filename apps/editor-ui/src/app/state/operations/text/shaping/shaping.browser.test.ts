import type { model } from "@wenucraft/canvas-engine";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { openDesign, shape, words } from "../../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

let open: Open;
afterEach(() => open.close());

const styles = { 0: { 0: { fill: "#ff0000" } }, 1: { 1: { fill: "#00ff00" } } };
const headline = words("t", "Happy\nBirthday", { width: 300, left: 50, top: 100, textAlign: "left", styles });

/** A headline that masks two photos, one of them inverted, and has followers of followers, the last of which masks one too. */
beforeEach(async () => {
  const photo = (id: string, mask: object, more = {}) =>
    shape(id, { left: 0, top: 0, width: 400, height: 300, clipPath: { ...mask, absolutePositioned: true, ...more } as never });
  const copy = words("f", "x", { zunFlowObjectId: "t", zunFlowObjectPercent: 50, fill: "#ff0000" });
  const last = words("g", "x", { zunFlowObjectId: "f" });
  open = await openDesign([{ elements: [photo("photo", headline), photo("hole", headline, { inverted: true }), photo("behind", last), headline, copy, last] }]);
  open.bridge.selectLayer("t");
});

const text = (id = "t") => open.object(id) as model.Textbox;
const mask = (id: string) => open.object(id).clipPath as model.Textbox;
const types = () => ["t", "f", "g"].map((id) => text(id).type);
const curve = () => open.bridge.selection()!.textStyle!.curved!;
const path = () => open.bridge.selection()!.textStyle!.path!;

function expectInStep(): void {
  expect(new Set(types()).size).toBe(1);
  for (const [picture, by] of [["photo", "t"], ["hole", "t"], ["behind", "g"]] as const) {
    expect(mask(picture)).toMatchObject({ type: text(by).type, text: "Happy\nBirthday", absolutePositioned: true, inverted: picture === "hole" });
    expect(mask(picture).getCenterPoint().distanceFrom(text(by).getCenterPoint())).toBeLessThan(0.01);
    expect([mask(picture).width, mask(picture).height].map(Math.round)).toEqual([text(by).width, text(by).height].map(Math.round));
  }
  expect(text("f").getCenterPoint().distanceFrom(text().getCenterPoint())).toBeLessThan(0.01);
  expect([text("f").fill, text("f").scaleX, text("g").scaleX]).toEqual(["#ff0000", 0.5, 0.5]);
}

test("what belongs to a text takes each of its forms, and one undo takes it back", async () => {
  const { bridge } = open;
  bridge.setCurved(true);
  expect(curve()).toMatchObject({ on: true, radius: curve().max, effect: "curved" });
  expect(text()).toMatchObject({ textAlign: "center", zunStyles: { textAlignBefore: "left" } });
  expectInStep();
  bridge.setTextPath(true);
  expect(types()).toEqual(["curvedText", "curvedText", "curvedText"]);
  await bridge.undo();
  expect(types()).toEqual(["textbox", "textbox", "textbox"]);
  expect([bridge.canUndo(), bridge.canRedo()]).toEqual([false, true]);
  await bridge.redo();
  bridge.selectLayer("t");
  bridge.setCurved(false);
  expect(text()).toMatchObject({ type: "textbox", textAlign: "left", styles });
  expect(text().textLines).toEqual(["Happy", "Birthday"]);
  expectInStep();
  bridge.setTextPath(true);
  expect(path()).toMatchObject({ on: true, shape: "circle", radius: 20, align: "center" });
  expectInStep();
});

test("a slider's steps show on every mask, tell nobody, and end in one undo step", async () => {
  const { bridge, canvas } = open;
  bridge.setCurved(true);
  const told = vi.fn();
  canvas.on("znu_curved_text_style_change", told);
  canvas.on("znu_text_path_style_change", told);
  const middle = text().getCenterPoint();
  for (const radius of [90, 80, 70]) bridge.setCurve({ radius, effect: "distort", distortLean: 70 }, false);
  expect(mask("photo")).toMatchObject({ radius: 70, effect: "distort", distortLean: 70 });
  expectInStep();
  expect(told).not.toHaveBeenCalled();
  bridge.setCurve({ distortSlant: 20 });
  expect(told).toHaveBeenCalledTimes(1);
  expect(curve()).toMatchObject({ lean: 70, slant: 20 });
  expect(text().getCenterPoint().distanceFrom(middle)).toBeLessThan(0.01);
  await bridge.undo();
  expect(text()).toMatchObject({ type: "curvedText", distortLean: 0 });

  bridge.selectLayer("t");
  bridge.setCurved(false);
  bridge.setTextPath(true);
  bridge.setTextPathShape({ startOffset: 12, side: "right", radius: 35 }, false);
  expect(text().width).toBeCloseTo(280, 0);
  expect(mask("photo")).toMatchObject({ pathStartOffset: 12, pathSide: "right" });
  expectInStep();
});

describe("letters that have sizes of their own", () => {
  test("go from the font size to a third of it, and grow with it", () => {
    const { bridge } = open;
    bridge.setCurved(true);
    bridge.setCurve({ effect: "bulge" });
    expect(text()).toMatchObject({ largeFont: 20, smallFont: 20 / 3 });
    bridge.applyEach({ fontSize: 60 });
    expect(text()).toMatchObject({ largeFont: 60, smallFont: 20 });
    expect(mask("photo")).toMatchObject({ largeFont: 60 });
  });
});

const widening: [string, (bridge: Open["bridge"]) => void][] = [
  ["text", (bridge) => bridge.apply({ text: "Happy Birthday, Eleonora" })],
  ["font size", (bridge) => bridge.applyEach({ fontSize: 60 })],
  ["font", (bridge) => bridge.toggleBold()],
];

test.each<(typeof widening)[number]>([
  ...widening,
  ["letter at its caret", (bridge) => (text().enterEditing(), bridge.insertText("Eleonora"))],
])("a centred box that is too narrow grows to both sides with another %s", (_name, change) => {
  const { bridge } = open;
  bridge.setParagraph({ textAlign: "center" });
  bridge.setSize({ width: 1 }, false);
  const { width } = text();
  const middle = text().getCenterPoint();
  change(bridge);
  expect(text().width).toBeGreaterThan(width);
  expect(text().getCenterPoint().x).toBeCloseTo(middle.x);
});

test.each<[string, "left" | "right", "left" | "right"]>([
  ["begins", "left", "right"],
  ["ends", "right", "left"],
])("mirror writing that outgrows its box stays where it %s", (_name, textAlign, side) => {
  const { bridge } = open;
  bridge.setParagraph({ textAlign });
  bridge.flip("x");
  const place = text().getPositionByOrigin(side, "top");
  bridge.applyEach({ fontSize: 90 });
  expect(text().width).toBeGreaterThan(300);
  expect(text().getPositionByOrigin(side, "top").x).toBeCloseTo(place.x);
});

test.each<[string, (bridge: Open["bridge"]) => void, (bridge: Open["bridge"]) => void]>([
  ["a size", (bridge) => bridge.applyEach({ fontSize: 90 }), (bridge) => bridge.applyEach({ fontSize: 20 })],
  ["a size with another alignment", (bridge) => (bridge.applyEach({ fontSize: 90 }), bridge.setParagraph({ textAlign: "right" })), (bridge) => (bridge.applyEach({ fontSize: 20 }), bridge.setParagraph({ textAlign: "left" }))],
  ["a long word", (bridge) => bridge.apply({ text: "Congratulations" }), (bridge) => bridge.apply({ text: "Happy Birthday, dear Eleonora" })],
  ["an arc", (bridge) => bridge.setCurved(true), (bridge) => bridge.setCurved(false)],
  ["a line", (bridge) => bridge.setTextPath(true), (bridge) => bridge.setTextPath(false)],
  ["a higher wave", (bridge) => (bridge.setTextPath(true), bridge.setTextPathShape({ shape: "wave" }), bridge.setTextPathShape({ waveHeight: 40 })), (bridge) => bridge.setTextPath(false)],
  ["a wave pulled higher", (bridge) => (bridge.setTextPath(true), bridge.setTextPathShape({ shape: "wave" }), bridge.dragTransformHandle("height", { x: 100, y: 0 }, true)), (bridge) => (bridge.setTextPathShape({ waveHeight: 10 }), bridge.setTextPath(false))],
])("a text in a narrow box stands in the same lines and place once %s was tried and taken back", (_name, there, back) => {
  const { bridge } = open;
  bridge.apply({ text: "Happy Birthday, dear Eleonora" });
  bridge.setSize({ width: 100 }, false);
  const { textLines, left, top } = text();
  expect(textLines.length).toBeGreaterThan(2);
  there(bridge);
  back(bridge);
  expect(text().textLines).toEqual(textLines);
  expect(Math.hypot(text().left - left, text().top - top)).toBeLessThan(1);
});

test.each(["left", "justify"])("a %s title has the room beside it again once an arc was tried", (textAlign) => {
  const { bridge } = open;
  bridge.setParagraph({ textAlign });
  const { width, left } = text();
  bridge.setCurved(true);
  bridge.setCurved(false);
  expect(text()).toMatchObject({ width, left });
});

test.each<[string, (open: Open) => Promise<unknown>]>([
  ["copied", ({ bridge }) => bridge.duplicate()],
  ["undone to there", async ({ bridge }) => (bridge.apply({ opacity: 0.5 }), await bridge.undo(), bridge.selectLayer("t"))],
])("a text that outgrew its narrow box goes back to its lines once it was %s, too", async (_name, bring) => {
  const { bridge } = open;
  bridge.apply({ text: "Happy Birthday, dear Eleonora" });
  bridge.setSize({ width: 100 }, false);
  const { textLines } = text();
  bridge.applyEach({ fontSize: 90 });
  await bring(open);
  bridge.applyEach({ fontSize: 20 });
  expect(text(bridge.selection()!.id).textLines).toEqual(textLines);
});

test("a text that outgrew its narrow box, and was made smaller on an arc, is straight again in its lines", () => {
  const { bridge } = open;
  bridge.apply({ text: "Happy Birthday, dear Eleonora" });
  bridge.setSize({ width: 100 }, false);
  const { textLines } = text();
  bridge.applyEach({ fontSize: 90 });
  bridge.setCurved(true);
  bridge.applyEach({ fontSize: 20 });
  bridge.setCurved(false);
  expect(text().textLines).toEqual(textLines);
});

test.each(widening)("an arc grows around its middle with another %s", (_name, change) => {
  const { bridge } = open;
  bridge.setCurved(true);
  const { width } = text();
  const middle = text().getCenterPoint();
  change(bridge);
  expect(text().width).not.toBe(width);
  expect(text().getCenterPoint().distanceFrom(middle)).toBeLessThan(0.01);
});

test.each<[string, (bridge: Open["bridge"], on: boolean) => void]>([
  ["an arc", (bridge, on) => bridge.setCurved(on)],
  ["a line", (bridge, on) => bridge.setTextPath(on)],
])("a text that was emptied comes back from %s as wide as it was, and where it was", (_name, bend) => {
  const { bridge } = open;
  bridge.apply({ text: "" });
  const { left, width } = text();
  bend(bridge, true);
  bend(bridge, false);
  expect([text().left, text().width, text().textAlign].map((value) => (typeof value === "number" ? Math.round(value) : value))).toEqual([left, width, "left"]);
});

test("aligned to a side along with others, an arched text stays upright until it is straight; a look takes the side along", () => {
  const { bridge } = open;
  bridge.setCurved(true);
  bridge.setParagraph({ textAlign: "right" });
  expect([text().textAlign, bridge.selection()!.textStyle!.textAlign]).toEqual(["center", "right"]);
  bridge.copyStyle();
  bridge.setParagraph({ textAlign: "center" });
  bridge.pasteStyle();
  bridge.setCurved(false);
  expect(text().textAlign).toBe("right");
});

test("a line's settings outlive it; a bent one keeps its ends", () => {
  const { bridge } = open;
  bridge.setTextPath(true);
  bridge.setTextPathShape({ shape: "custom" });
  expect(text().height).toBe(0);
  const end = () => (text() as unknown as model.TextPath).path!.path.at(-1)!.slice(-2).map((at, axis) => Number(at) - [text().path!.pathOffset.x, text().path!.pathOffset.y][axis]! + [text().getCenterPoint().x, text().getCenterPoint().y][axis]!);
  const half = (text().zunStyles!["widthOfTextPath"] as number) / 2;
  const before = end();
  bridge.setTextPathShape({ anchors: [-half, 0, 0, -50, half, 0] });
  end().forEach((at, axis) => expect(at).toBeCloseTo(before[axis]!, 2));
  bridge.setTextPath(false);
  expect(text().zunTextPathType).toBe("");
  bridge.setTextPath(true);
  expect(path()).toMatchObject({ shape: "circle", anchors: [-half, 0, 0, -50, half, 0] });
});
