import { beforeAll, describe, expect, it } from "vitest";
import { type ElementRecord, Point, reviveObject, Shadow, util } from "../../model";
import { registerHooks } from "../../page/install";
import { pageOf, shows } from "../testing";
import { CurvedText } from "./curved-text";

beforeAll(registerHooks);

const settings = { fontFamily: "monospace", fontSize: 30, textAlign: "center", radius: 100, spacing: 0, strokeWidth: 0 } as const;
const curved = (text: string, more: ConstructorParameters<typeof CurvedText>[1] = {}) => new CurvedText(text, { ...settings, ...more });

/** The letters' corners around the centre of the circle that they stand on. */
function onCircle(text: CurvedText) {
  const [a, b, c] = text.letters.map(({ left, top }) => ({ x: left, y: top }));
  const d = 2 * (a.x * (b.y - c.y) + b.x * (c.y - a.y) + c.x * (a.y - b.y));
  const q = (p: typeof a) => p.x ** 2 + p.y ** 2;
  const x = (q(a) * (b.y - c.y) + q(b) * (c.y - a.y) + q(c) * (a.y - b.y)) / d;
  const y = (q(a) * (c.x - b.x) + q(b) * (a.x - c.x) + q(c) * (b.x - a.x)) / d;
  return text.letters.map(({ left, top }) => ({ radius: Math.hypot(left - x, top - y), angle: (Math.atan2(left - x, y - top) * 180) / Math.PI }));
}

describe("layouts", () => {
  it.each([
    ["center", false, 0],
    ["right", false, 90],
    ["left", false, -90],
    ["right", true, 90],
  ] as const)("stands around the circle, aligned %s (reverse %s)", (textAlign, reverse, middle) => {
    const text = curved("abcde", { textAlign, reverse });
    const step = ((text.letters[0].width / 100) * 180) / Math.PI;
    const corners = onCircle(text);
    for (const { radius } of corners) expect(radius).toBeCloseTo(100, 5);
    const turned = text.letters.map(({ angle }) => angle);
    const way = reverse ? -1 : 1;
    turned.forEach((angle, i) => expect(angle).toBeCloseTo(way * (middle + (i - 2.5) * step), 5));
  });

  it.each(["curved", "arc"])("turns Arabic words by their middles, with room between them (%s)", (effect) => {
    const words = curved("سعيد سعيد", { effect }).letters.filter(({ text }) => text.trim());
    const [right, left] = words.map((word) => util.makeBoundingBoxFromPoints(Object.values(word.calcACoords())));
    expect(words[0].angle).toBeCloseTo(-words[1].angle);
    expect(right.top).toBeCloseTo(left.top);
    expect(right.left).toBeGreaterThan(left.left + left.width);
  });

  it("keeps letters upright in even steps on an arc", () => {
    const text = curved("iWi", { effect: "arc", fontFamily: "serif", radius: 200, spacing: 10 });
    const step = ((40 / 200) * 180) / Math.PI;
    onCircle(text).forEach(({ angle }, i) => expect(angle).toBeCloseTo((i - 1) * step, 5));
    expect(text.letters.map(({ angle }) => angle)).toEqual([0, 0, 0]);
  });

  it.each<[string, string, number[]]>([
    ["bulge", "abcd", [10, 20, 20, 10]],
    ["bulge", "abc", [10, 30, 10]],
    ["bulge", "a", [10]],
    ["smallToLarge", "abcd", [10, 15, 20, 25]],
    ["largeToSmallTop", "abcd", [30, 25, 20, 15]],
    ["largeToSmallBottom", "ab", [30, 20]],
    ["STRAIGHT", "ab", [30, 30]],
  ])("%s sizes the letters of %s", (effect, text, sizes) => {
    const { letters } = curved(text, { effect });
    expect(letters.map(({ fontSize }) => fontSize)).toEqual(sizes);
    letters.slice(1).forEach((letter, i) => expect(letter.left).toBeCloseTo(letters[i].left + letters[i].width));
  });

  it.each<[number, string, number[]]>([
    [100, "abc", [1, 0.5, 0.05]],
    [-100, "abc", [0.05, 0.5, 1]],
    [100, "a", [1]],
    [-100, "a", [0.05]],
  ])("leans by %i percent", (distortLean, text, heights) => {
    const distorted = curved(text, { effect: "distort", distortLean, distortSlant: 20 });
    expect(distorted.letters.map(({ scaleY }) => scaleY)).toEqual(heights);
    distorted.set("effect", "curved");
    expect(distorted.letters.map(({ scaleY, skewX }) => [scaleY, skewX])).toEqual(heights.map(() => [1, 0]));
  });

  it("puts the letters of an unknown effect on one spot", () => {
    const { letters } = curved("ab", { effect: "toString" });
    expect(letters[0].left).toBe(letters[1].left);
  });
});

describe("changes", () => {
  const placed = (text: CurvedText) => text.letters.map(({ text: letter, left, top, angle }) => ({ letter, left, top, angle }));

  it.each<[string, (text: CurvedText) => void, CurvedText]>([
    ["a new font size", (text) => text.set({ fontSize: 50 }), curved("abc", { fontSize: 50 })],
    ["fewer letters", (text) => text.setText("xy"), curved("xy")],
    ["more letters", (text) => text.setText("abcdef"), curved("abcdef")],
    ["a size that the letters don't have", (text) => text.set({ width: 5, height: 5 }), curved("abc")],
  ])("%s gives the same text as a new one", (_name, change, expected) => {
    const text = curved("abc");
    change(text);
    expect(placed(text)).toEqual(placed(expected));
    expect([text.width, text.height]).toEqual([expected.width, expected.height]);
  });

  it("takes an empty text, whatever the effect", () => {
    for (const effect of ["curved", "arc", "bulge"]) {
      const text = curved("abc", { effect });
      text.setText("");
      expect([text.letters.length, text.width]).toEqual([0, 0]);
    }
  });

  it.each([
    ["a😀b", ["a", "😀", "", "b"]],
    ["e\u0301t", ["e\u0301", "", "t"]],
    ["हिन", ["हि", "", "न"]],
    ["กี่ด", ["กี่", "", "", "ด"]],
  ])("draws as one what is read as one, and nothing of the text before: %s", (words, letters) => {
    const text = curved("wxyz", { effect: "STRAIGHT" });
    text.setText(words);
    expect(text.letters.map(({ textLines }) => textLines.join())).toEqual(letters);
    const next = text.letters.findLast((letter) => letter.text)!;
    const before = text.letters[letters.findLastIndex((letter, i) => letter && i < letters.length - 1)];
    expect(next.left).toBeCloseTo(before.left + before.width);
  });
});

describe("drawing", () => {
  const block = { fontFamily: "monospace", fontSize: 60, effect: "STRAIGHT", fill: "#0000ff", strokeWidth: 0 } as const;

  it("gives each letter its own colour or the text's, and follows the text's opacity", () => {
    const text = curved("██", { ...block, styles: { 0: { 1: { fill: "#ff0000" } } } });
    const page = pageOf(200, 100, text);
    expect([shows(page, [0, 0, 255, 255]), shows(page, [255, 0, 0, 255])]).toEqual([true, true]);
    text.set({ opacity: 0.5, fill: "#00ff00" });
    page.renderAll();
    expect([shows(page, [0, 255, 0, 128]), shows(page, [255, 0, 0, 128])]).toEqual([true, true]);
  });

  it("draws further outlines around each letter, and none on the letter beside it", () => {
    const text = curved("██", { ...block, left: 50, top: 20, stroke: "#ff0000", strokeWidth: 10, paintFirst: "stroke" });
    text.zunStyles = { strokeLayers: [{ color: "#00ff00", width: 30 }] };
    const page = pageOf(200, 100, text);
    const { y } = text.getCenterPoint();
    const { data } = page.getContext().getImageData(0, Math.round(y), 200, 1);
    const row = Array.from({ length: 200 }, (_pixel, x) => (data[4 * x + 3]! < 255 ? " " : ["r", "g", "b"][[...data.subarray(4 * x, 4 * x + 3)].indexOf(255)])).join("");
    const [, left, first, letters, second, right] = /^ *(g+).?(r+).?(b+).?(r+).?(g+) *$/.exec(row) ?? [row];
    expect(letters!.length).toBeGreaterThan(50);
    expect([left!.length - right!.length, first!.length - second!.length].map(Math.abs).every((difference) => difference <= 1)).toBe(true);
  });
});

describe("records and SVG", () => {
  it("comes back as it was", async () => {
    const text = curved("abc", { effect: "distort", distortLean: 70, distortSlant: 20, left: 30, top: 40, scaleX: 2 });
    text.id = "1";
    const stored = JSON.parse(JSON.stringify(text)) as ElementRecord;
    expect(stored).toMatchObject({ type: "curvedText", radius: 100, range: 5, distortLean: 70, disableCaching: false });
    expect(stored).not.toHaveProperty("letters");
    const again = (await reviveObject(stored)) as CurvedText;
    expect(JSON.parse(JSON.stringify(again))).toEqual(stored);
    expect(again.toLetters()).toEqual(text.toLetters());
  });

  it.each(["عيد سعيد", "e\u0301t"])("%s, stored with its letters apart, keeps its middle", async (words) => {
    const text = curved(words, { left: 30, top: 40, angle: 20 });
    const [stored, { x, y }] = [text.toObject() as unknown as ElementRecord, text.getCenterPoint()];
    const wider = new Point(100, 0).rotate((20 * Math.PI) / 180);
    const again = (await reviveObject({ ...stored, width: text.width + 200 })) as CurvedText;
    const middle = again.getCenterPoint();
    expect([middle.x, middle.y].map(Math.round)).toEqual([x + wider.x, y + wider.y].map(Math.round));
    expect((await reviveObject(stored) as CurvedText).left).toBe(30);
  });

  it("writes each letter once, as text around its centre, with its opacity, and nothing while hidden", () => {
    const text = curved("a\u0301b", { opacity: 0.5, shadow: new Shadow({ color: "red" }) });
    const svg = new DOMParser().parseFromString(`<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink">${text.toSVG()}</svg>`, "image/svg+xml");
    const group = svg.documentElement.firstElementChild!;
    const { x, y } = text.getCenterPoint();
    expect(group.getAttribute("transform")).toBe(`matrix(1 0 0 1 ${Number(x.toFixed(10))} ${Number(y.toFixed(10))})`);
    expect(group.querySelector("g")!.getAttribute("opacity")).toBe("0.5");
    expect([...group.querySelectorAll("text")].map((letter) => letter.textContent)).toEqual(["a\u0301", "b"]);
    text.visible = false;
    expect(text.toSVG()).toBe("");
  });
});
