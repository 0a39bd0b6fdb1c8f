import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { FONT, openBoard, press } from "../../canvas/test-board";
import { type Canvas, type ElementRecord, FabricObject, Gradient, Point, Rect, reviveObject, Shadow, Textbox, type TextPath } from "../../model";
import type { CurvedText } from "../curved-text/curved-text";
import { copyOfText } from "./conversions";
import { middleOf } from "./middle";
import { pathData } from "./path-data";

let canvas: Canvas;
beforeAll(() => document.fonts.ready);
beforeEach(async () => void (canvas = await openBoard({ width: 1000, height: 800 })));

const settings = { id: "t", left: 100, top: 200, width: 500, fontSize: 40, fontFamily: FONT, textAlign: "center", strokeWidth: 0 } as const;
function add(text: string, more: object = {}): Textbox {
  const box = new Textbox(text, { ...settings, ...more });
  canvas.add(box);
  return box;
}
const circle = { type: "circle", pathRadius: 20, pathAlign: "center" };
const straight = (widthOfTextPath: number) => ({ type: "custom", widthOfTextPath, pathAlign: "baseline" });

describe("the line's data", () => {
  it.each([
    [circle, "M0,200 C-110.45695,200 -200,110.45695 -200,0 -200,-110.45695 -110.45695,-200 0,-200 110.45695,-200 200,-110.45695 200,0 200,110.45695 110.45695,200 0,200"],
    [{ type: "wave", widthOfTextPath: 200, heightOfTextPath: 200, pathWidthRadius: 50, pathHeightRadius: 10 }, "M -150 0 C -75 -20 -75 -20 0 0 C 75 20 75 20 150 0"],
    [{ type: "wave", widthOfTextPath: 200, heightOfTextPath: 200 }, "M -100 0 C -50 0 -50 0 0 0 C 50 0 50 0 100 0"],
    [{ type: "custom", pathAnchors: [-50, 0, 0, -90, 50, 0] }, "M -50 0 Q 0 -180 50 0"],
    [{ type: "custom", pathAnchors: [1, 2], widthOfTextPath: 120 }, "M -60 0 Q 0 0 60 0"],
    [{ type: "spiral" }, ""],
  ])("%o", (option, data) => {
    expect(pathData(1000, option)).toBe(data);
  });
});

describe("conversions", () => {
  it.each([
    ["a curve", (text: FabricObject) => text.toCurvedText(canvas, { radius: 300, spacing: 4 })],
    ["a circle", (text: FabricObject) => text.toTextPath(canvas, circle)],
    ["a line of a kind that nobody knows", (text: FabricObject) => text.toTextPath(canvas, { type: "spiral" })],
  ])("a text on %s and off again is the one that it was", (_name, convert) => {
    const fill = new Gradient({ type: "linear", coords: { x1: 0, y1: 0, x2: 500, y2: 0 }, colorStops: [{ offset: 0, color: "red" }] });
    const styles = { 0: { 0: { fill: "red" }, 2: { fill: "blue" } }, 1: { 1: { fill: "green" } } };
    const box = add("H😀ppy\nBirthday", { styles, fill, stroke: "blue", shadow: new Shadow({ color: "red" }), angle: 30 });
    canvas.add(new Textbox("above"));
    const middle = middleOf(box);
    const there = convert(box);
    expect(middleOf(there).distanceFrom(middle)).toBeLessThan(0.01);
    expect(canvas.getActiveObject()).toBe(there);
    const back = there.toTextbox(canvas, false);
    expect(canvas.getObjects()[0]).toBe(back);
    expect(back).toMatchObject({ type: "textbox", id: "t", text: box.text, styles, fill, stroke: "blue", angle: 30 });
    expect(back.textLines).toEqual(box.textLines);
    expect(middleOf(back).distanceFrom(middle)).toBeLessThan(0.01);
    expect(canvas.getActiveObject()).not.toBe(back);
  });

  it.each<[string, (text: FabricObject) => FabricObject]>([
    ["a box", (text) => text],
    ["an arc", (text) => text.toCurvedText(canvas, { radius: 300, spacing: 4 })],
    ["a circle", (text) => text.toTextPath(canvas, circle)],
    ["a straight line", (text) => text.toTextPath(canvas, straight(400))],
  ])("a gradient runs across all letters of %s", (_name, convert) => {
    const text = convert(add("HHHHHHHHHHHH", { left: 250, top: 300 }));
    for (const [gradientAngle, axis] of [[180, 0], [270, 1]] as const) expect(fadeAlong(axis, text, gradientAngle), `at ${gradientAngle}°`).toBeGreaterThan(80);
  });

  it.each<[string, (text: FabricObject) => FabricObject]>([["", (text) => text], [" on a path", (text) => text.toTextPath(canvas, straight(400))]])(
    "the line under words%s has their gradient, though it had a colour before",
    (_name, convert) => {
      const blanks = convert(add("\u00a0".repeat(30), { left: 250, top: 300, underline: true, fill: "#00ff00" }));
      canvas.renderAll();
      expect(fadeAlong(0, blanks, 180)).toBeGreaterThan(80);
    },
  );

  it("one underlined letter on a path has its own line, and no other", () => {
    const line = add("\u00a0".repeat(30), { left: 250, top: 300, styles: { 0: { 29: { underline: true } } } }).toTextPath(canvas, straight(400));
    const { data, width } = canvas.toCanvasElement(1).getContext("2d")!.getImageData(0, 0, 1000, 800);
    const columns = new Set(Array.from(data.keys()).filter((i) => i % 4 === 3 && data[i]! > 128).map((i) => ((i - 3) / 4) % width));
    expect(Math.abs(columns.size - line.__charBounds[0]![29]!.width)).toBeLessThan(2);
  });

  it("a picture is shown through underlined words on a path", () => {
    const words = add("Anna", { left: 250, top: 300, underline: true }).toTextPath(canvas, straight(400));
    const mask = copyOfText(words as TextPath).set({ absolutePositioned: true });
    canvas.remove(words);
    canvas.add(new Rect({ left: 0, top: 0, width: 1000, height: 800, clipPath: mask }));
    const { data } = canvas.toCanvasElement(1).getContext("2d")!.getImageData(0, 0, 1000, 800);
    expect(data.some((value) => value > 0)).toBe(true);
  });

  /** How much redder what is drawn gets towards the beginning of an axis, with a gradient from red to blue. */
  function fadeAlong(axis: 0 | 1, text: FabricObject, gradientAngle: number): number {
    text.set({ zunStyles: { gradientChecked: true, gradientStartColor: "#ff0000", gradientEndColor: "#0000ff", gradientAngle } });
    text.zunUpdateGradient();
    const { data, width } = canvas.toCanvasElement(1).getContext("2d")!.getImageData(0, 0, 1000, 800);
    const ink = Array.from({ length: data.length / 4 }, (_pixel, i) => ({ at: [i % width, Math.floor(i / width)][axis]!, red: data[4 * i]!, alpha: data[4 * i + 3] })).filter(({ alpha }) => alpha === 255);
    const ends = ink.sort((a, b) => a.at - b.at);
    const redOf = (pixels: typeof ink) => pixels.reduce((sum, { red }) => sum + red, 0) / pixels.length;
    const share = Math.ceil(ends.length / 10);
    return redOf(ends.slice(0, share)) - redOf(ends.slice(-share));
  }

  it("a box is as wide as its longest line, and no wider than the page", () => {
    const wide = add("Happy Birthday to everybody who came here today ".repeat(2), { width: 300 }).toCurvedText(canvas, { radius: 300, spacing: 4 });
    expect(wide.toTextbox(canvas).width).toBe(1000);
  });

  it("a curve colours letters across lines, and an emoji is one", () => {
    const curve = add("a😀\nb", { styles: { 0: { 1: { fill: "red" } }, 1: { 0: { fill: "blue" } } } }).toCurvedText(canvas, { radius: 300, spacing: 4 }) as CurvedText;
    expect(curve.styles).toEqual({ 0: { 1: { fill: "red" }, 4: { fill: "blue" } } });
    expect(curve.letters.map(({ text }) => text)).toEqual(["a", "😀", "", " ", "b"]);
  });
});

describe("text on a path", () => {
  const letters = (text: TextPath) => (text.getLineWidth(0), text.__charBounds[0]!.slice(0, -1));

  it("runs on past the ends of an open line, and round a closed one", () => {
    const overflowing = add("abcdefgh").toTextPath(canvas, straight(50));
    const places = letters(overflowing).map(({ renderLeft }) => renderLeft!);
    expect(places).toEqual(places.toSorted((a, b) => a - b));
    expect(places[0]).toBeLessThan(-40);
    const round = add("abcdefgh", { textAlign: "left" }).toTextPath(canvas, { ...circle, pathRadius: 2 });
    for (const { renderLeft, renderTop } of letters(round)) expect(Math.hypot(renderLeft!, renderTop!)).toBeCloseTo(20, 0);
  });

  it("is one line, whose letters keep their styles", () => {
    const text = add("ab\ncd", { styles: { 1: { 1: { fontSize: 80 } } } }).toTextPath(canvas, straight(300));
    expect(text.textLines).toEqual(["ab cd"]);
    expect(letters(text).map(({ height }) => Math.round(height / 40))).toEqual([1, 1, 1, 1, 2]);
  });

  it.each(["baseline", "center", "ascender", "descender"])("stands where it stood when it is put on a straight line by its %s", (pathAlign) => {
    const box = add("Happy", { fontSize: 120, charSpacing: 100 });
    const before = inkBox();
    box.toTextPath(canvas, { ...straight(400), pathAlign }, false);
    inkBox().forEach((side, i) => expect(Math.abs(side - before[i]!)).toBeLessThan(2));
  });

  /** The left and the upper end of what is drawn. */
  function inkBox(): number[] {
    const { data, width } = canvas.toCanvasElement(1).getContext("2d")!.getImageData(0, 0, 1000, 800);
    const ink = Array.from(data.keys()).filter((i) => i % 4 === 3 && data[i]! > 100).map((i) => (i - 3) / 4);
    return [Math.min(...ink.map((at) => at % width)), Math.floor(ink[0]! / width)];
  }

  it("can be clicked on its letters, on a straight line too, and none is cut off", async () => {
    const text = add("HHHHHHHH").toTextPath(canvas, straight(400), false);
    expect(text.height).toBe(0);
    const { x, y } = text.getCenterPoint();
    const stem = letters(text)[0]!;
    const { data } = canvas.getContext().getImageData(0, 0, canvas.width, canvas.height);
    const rows = Array.from({ length: canvas.height }, (_row, row) => row).filter((row) => data.subarray(row * canvas.width * 4, (row + 1) * canvas.width * 4).some((value, i) => i % 4 === 3 && value > 100));
    expect(y - rows[0]!).toBeGreaterThan(25);
    // On the left stem of the first letter, well above the line.
    const left = x + stem.renderLeft! - stem.width / 2;
    const column = Array.from({ length: 30 }, (_c, i) => Math.round(left) + i).find((at) => data[(Math.round(y - 20) * canvas.width + at) * 4 + 3]! > 200)!;
    await press(canvas, { x: column + 1, y: y - 20 });
    expect(canvas.getActiveObject()).toBe(text);
  });

  it("takes a new line around the same zero point, and nothing else", () => {
    const text = add("abc").toTextPath(canvas, { type: "custom", pathAnchors: [-50, 0, 0, 0, 50, 0] });
    text.set({ angle: 90, pathStartOffset: 7, pathSide: "right" });
    const end = () => new Point(text.path!.path[0]![1] as number, text.path!.path[0]![2] as number).subtract(text.path!.pathOffset).transform(text.calcOwnMatrix());
    const before = end();
    text.setPathOfText(canvas, { type: "custom", pathAnchors: [-50, 0, 0, -90, 50, 0] });
    expect(end().distanceFrom(before)).toBeLessThan(0.01);
    expect(text).toMatchObject({ pathAlign: "baseline", pathStartOffset: 7, pathSide: "right" });
  });

  it("comes back as it was stored", async () => {
    const text = add("ab\ncd").toTextPath(canvas, circle);
    const stored = JSON.parse(JSON.stringify(text)) as ElementRecord;
    const again = (await reviveObject(stored)) as TextPath;
    expect(JSON.parse(JSON.stringify(again))).toEqual(stored);
    expect(letters(again)).toEqual(letters(text));
  });
});
