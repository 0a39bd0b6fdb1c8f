/// <reference types="vite/client" />
import heebo from "@expo-google-fonts/heebo/400Regular/Heebo_400Regular.ttf?url";
import { afterEach, beforeAll, expect, it, vi } from "vitest";
import { Canvas, type TPointerEvent, Point, Textbox } from "../../model";
import { installOnce } from "../../util/install-once";
import { piecesInSight } from "../../util/reading-order";
import { WordsWithoutSpacesHook } from "../words-without-spaces";
import { DrawInOrderHook } from "./draw-in-order";
import { EditInOrderHook } from "./edit-in-order";
import { UnbrokenLinesHook } from "./unbroken-lines";
import { WriteInOrderHook } from "./write-in-order";

beforeAll(async () => {
  document.fonts.add(await new FontFace("Heebo", `url(${heebo})`).load());
  installOnce(WordsWithoutSpacesHook, DrawInOrderHook, WriteInOrderHook, EditInOrderHook, UnbrokenLinesHook);
});

/** Whichever font the computer has for Arabic. */
function widenSingleLetters(times: number): void {
  const texts = Textbox.prototype as Textbox & { _getGraphemeBox(...asked: unknown[]): { kernedWidth: number } };
  const measure = texts._getGraphemeBox;
  vi.spyOn(texts, "_getGraphemeBox").mockImplementation(function (this: typeof texts, ...asked) {
    const box = measure.apply(this, asked);
    return { ...box, kernedWidth: box.kernedWidth * times };
  });
}

afterEach(() => vi.restoreAllMocks());

type Settings = ConstructorParameters<typeof Textbox>[1];

function onPage(words: string, settings: Settings = {}): Textbox {
  const text = new Textbox(words, { fontFamily: "Heebo", fontSize: 40, width: 500, ...settings });
  new Canvas(undefined, { width: 600, height: 200 }).add(text);
  return text;
}

const red = (...letters: number[]): Settings => ({ styles: { 0: Object.fromEntries(letters.map((letter) => [letter, { fill: "red" }])) } });

/** What the text draws, from left to right, and which way each part reads. */
function drawn(text: Textbox) {
  const ctx = text.canvas!.getContext();
  const parts: { part: string; left: number; width: number }[] = [];
  ctx.fillText = (words, left) => void parts.push({ part: (ctx.direction === "rtl" ? "<" : ">") + words, left, width: ctx.measureText(words).width });
  text._render(ctx);
  return parts.sort((a, b) => a.left - b.left);
}

it.each<[string, string, Settings, string[]]>([
  ["one look", "שלום!", {}, ["<שלום!"]],
  ["a colour of their own", "שלום 25!", red(1), ["<!", ">25", "<ום ", "<ל", "<ש"]],
  ["coloured digits", "חג 2025", red(3, 4), [">20", ">25", "<חג "]],
  ["Latin words around them", "ab שלום!", red(4), [">ab ", "<ום", "<ל", "<ש", ">!"]],
  ["room between them", "חג!", { charSpacing: 200 }, ["<!", "<ג", "<ח"]],
  ["a justified line", "חג שמח", { textAlign: "justify" }, ["<שמח", "< ", "<חג"]],
  ["a Latin line below", "חג!\nHi!", {}, ["<חג!", ">Hi!"]],
  ["a name and years in brackets, broken at each space", "חג (Dana Lev, 18–19), 25", { width: 1 }, ["<חג", "<(Dana", ">Lev,", "<),", "<25", ">18–19"]],
  ["a telephone number below an Arabic word", "ab زفاف 054-123", { width: 1, direction: "rtl" }, ["<ab", "<زفاف", "<054-123"]],
  ["colours within an Arabic word, joined", "السبت", red(2, 3), ["<\u200dت", "<\u200dسب\u200d", "<ال\u200d"]],
  ["colours within a Persian word, whose parts don't join", "خانه\u200cها", red(4, 5), ["<ها", "<خانه\u200c"]],
])("letters with %s are drawn where they are read", (_, words, settings, expected) => {
  expect(drawn(onPage(words, settings)).map(({ part }) => part)).toEqual(expected);
});

it.each([
  ["telephone numbers read from the left", ">", ["050 123 4567 / 052 765 4321", "050 - 1234567", "☎ 02 123 4567", "06 12 34 56 78", "+1 (212) 555-1234", "(050) 123-4567", "*1234"]],
  // The last one was typed so that it comes out right.
  ["other numbers follow each other as the text reads", "<", ["1 2 3", "01 02 03 04 05", "08 - 16", "(19:30 - 23:00)", "05.06.2026 - 07.06.2026", "100 150", "+18", "4567 123 050"]],
])("on lines of their own, %s", (_, way, lines) => {
  expect(drawn(onPage(["חג", ...lines].join("\n"), { fontSize: 9 })).slice(1).map(({ part }) => part)).toEqual(lines.map((line) => way + line));
});

it.each<[string, string[], Settings?]>([
  ["חתונה\nדני 2026", ["<חתונהדני 2026"]],
  ["חתונה Dana\n\n2026 – 2027\nDana & דני!", ["<חתונה Dana", "<2026 – 2027", ">Dana & דני!"]],
  ["Dana & דני 2026", [">Dana & 2026דני "]],
  ["زفاف", ["<\u200cف\u200c\u200cزفا\u200c"], red(3)],
])("in SVG, lines of different directions stand by themselves, and nothing runs into what is written beside it: %j", (words, expected, settings) => {
  const svg = new DOMParser().parseFromString(`<svg>${onPage(words, settings).toSVG()}</svg>`, "text/html");
  const texts = [...svg.querySelectorAll("text")].map((text) => (text.getAttribute("direction") === "rtl" ? "<" : ">") + text.textContent);
  expect(texts.map((text) => text.replace(/[\u200e\u200f]/g, ""))).toEqual(expected);
});

it("parts of a word follow each other without a gap, and stand where the whole would", () => {
  for (const textAlign of ["left", "center", "right"] as const) {
    const [whole] = drawn(onPage("שלום", { textAlign }));
    const parts = drawn(onPage("שלום", { textAlign, ...red(1) }));
    expect(parts[0]!.left).toBeCloseTo(whole!.left, 1);
    parts.slice(1).forEach(({ left }, i) => expect(left).toBeCloseTo(parts[i]!.left + parts[i]!.width, 1));
  }
});

it("letter spacing opens no gap within an Arabic word in several colours, which ends at the edge", () => {
  const parts = drawn(onPage("سعيد", { charSpacing: 200, textAlign: "right", ...red(1) }));
  expect(parts).toHaveLength(3);
  parts.forEach(({ left, width }, i) => expect(left + width).toBeCloseTo(parts[i + 1]?.left ?? 250, 1));
});

it("lines whose letters join end at one edge, and are broken where they reach their box", () => {
  const words = "محمد ونجيب في البيت";
  for (const { left, width } of drawn(onPage(`${words}\nمحمد\nחג שמח`, { textAlign: "right" }))) expect(left + width).toBeCloseTo(250, 1);
  const { width } = drawn(onPage(words))[0]!;
  expect([width + 0.5, width - 0.5].map((room) => onPage(words, { width: room })._textLines.length)).toEqual([1, 2]);
});

it.each([
  ["حفل زفاف", true],
  ["حفل\u00a0زفاف", false],
  ["חג\u00a0שמח", false],
])("a justified line is filled where it has spaces that may grow: %j", (words, isFilled) => {
  const parts = drawn(onPage(words, { textAlign: "justify" }));
  expect(parts.at(-1)!.left + parts.at(-1)!.width - parts[0]!.left > 499).toBe(isFilled);
});

/** "!25 גח" as it is seen: where each letter of "חג 25!" begins and ends. */
function letters(text: Textbox) {
  const ctx = text.canvas!.getContext();
  ctx.font = text._getFontDeclaration();
  const edges = [-250];
  for (const letter of "!25 גח") edges.push(edges.at(-1)! + ctx.measureText(letter).width);
  return Object.fromEntries([..."!25 גח"].map((letter, i) => [letter, { left: edges[i]!, right: edges[i + 1]! }]));
}

it("the caret stands after the letter that was typed last, and a click leads to where one points", () => {
  const text = onPage("חג 25!");
  const at = letters(text);
  const caret = (index: number) => text._getCursorBoundaries(index, true).left + text._getCursorBoundaries(index, true).leftOffset;
  const expected = [at["ח"]!.right, at["ח"]!.left, at["ג"]!.left, at[" "]!.left, at["2"]!.right, at["5"]!.right, at["!"]!.left];
  expected.forEach((x, index) => expect(caret(index)).toBeCloseTo(x, 0));

  const { x, y } = text.getCenterPoint();
  const clicked = (left: number) => {
    text.canvas!.getScenePoint = () => new Point(x + left, y);
    return text.getSelectionStartFromPointer({} as TPointerEvent);
  };
  expect([240, at["ח"]!.right - 2, at["ח"]!.left + 2, at["2"]!.left + 2, at["2"]!.right - 2, -249].map(clicked)).toEqual([0, 0, 1, 3, 4, 6]);
});

it("the caret stands between the letters that one sees, also where they join", () => {
  const text = onPage("باب البيت");
  const shown = document.body.appendChild(document.createElement("div"));
  shown.textContent = text.text;
  shown.style.cssText = "position: absolute; direction: rtl; font: 40px Heebo";
  const caret = (index: number) => text._getCursorBoundaries(index, true).leftOffset;
  for (let index = 1; index <= text.text.length; index++) {
    const range = new Range();
    range.setStart(shown.firstChild!, index - 1);
    range.setEnd(shown.firstChild!, index);
    expect(caret(0) - caret(index)).toBeCloseTo(shown.getBoundingClientRect().right - range.getBoundingClientRect().left, 0);
  }
});

it.each(["rtl", "ltr"] as const)("emoji stand where the browser has them, in a line that is %s", (direction) => {
  const shown = document.body.appendChild(document.createElement("div"));
  shown.style.cssText = `position: absolute; white-space: pre; direction: ${direction}`;
  for (const words of ["חג 🎉 25 (🩷) ab", "7 🇮🇱 25 חג", "ab 🆗 חג 👍🏽 25", "חג 🏴\u{e0067}\u{e0062}\u{e0065}\u{e006e}\u{e0067}\u{e007f} 25"]) {
    shown.textContent = words;
    const letters = Array.from(new Intl.Segmenter().segment(words), ({ segment, index }, at) => {
      const range = new Range();
      range.setStart(shown.firstChild!, index);
      range.setEnd(shown.firstChild!, index + segment.length);
      return { segment, at, left: range.getBoundingClientRect().left };
    });
    const seen = piecesInSight(letters.map(({ segment }) => segment), direction);
    expect(seen.map(({ at }) => at)).toEqual(letters.toSorted((a, b) => a.left - b.left).map(({ at }) => at));
  }
});

it("the caret has its place in underlined words, too, once they are drawn", () => {
  const [plain, underlined] = [onPage("חג שמח"), onPage("חג שמח", { underline: true })];
  drawn(underlined);
  expect(underlined._getCursorBoundaries(3, true)).toEqual(plain._getCursorBoundaries(3, true));
});

it("a box that is brought in to its longest line keeps its lines", () => {
  for (const [words, settings] of [["زفاف سارة", { styles: { 0: { 0: { fontSize: 90 } } } }], ["می\u200cخواهم می\u200cخواهم 🎉", {}]] as const) {
    const text = onPage(words, settings);
    expect(onPage(words, { ...settings, width: text.getLineWidth(0) + 1 })._textLines).toEqual(text._textLines);
  }
});

it.each([
  ["محمد ونجيب في البيت", 3, 0.4, true],
  ["محمد ونجيب\nفي البيت", 3, 0.4, true],
  ["محمد", 3, 0.4, true],
  ["محمد ونجيب في البيت محمد ونجيب في البيت محمد ونجيب", 3, 0.4, true],
  ["محمد ونجيب في البيت", 200, 0.4, false],
  // Stored in a font with narrower letters than the one that there is.
  ["محمد ونجيب في البيت", 80, 2, false],
])("a stored text stays at its place, and gets no more lines if its letters had room one by one: %j, too narrow by %i pixels, with single letters %f times as wide", async (words, missing, times, isWhole) => {
  widenSingleLetters(times);
  const text = onPage(words, { textAlign: "right", left: 300, strokeWidth: 0 });
  const longest = Math.max(...text._textLines.map((_, line) => text.getLineWidth(line)));
  const stored = (await Textbox.fromObject({ ...text.toObject(), width: longest - missing })) as Textbox;
  expect(stored._textLines.length === text._textLines.length).toBe(isWhole);
  expect(stored.getPointByOrigin("right", "top").x).toBeCloseTo(300 + longest - missing, 1);
});

it.each([
  ["25 חג", 0, 5],
  ["חג 25", 0, 5],
  ["חג\n25", 3, 5],
])("whoever clicks beside %s has the caret there, also where the line begins or ends with a number", (words, start, end) => {
  const text = onPage(words, { textAlign: "center" });
  const line = text._textLines.length - 1;
  const half = text.getLineWidth(line) / 2;
  const { x, y } = text.getCenterPoint();
  for (const side of [-half, half]) {
    text.canvas!.getScenePoint = () => new Point(x + 2 * side, y + text.height / 2 - 5);
    const index = text.getSelectionStartFromPointer({} as TPointerEvent);
    expect([start, end]).toContain(index);
    const { left, leftOffset } = text._getCursorBoundaries(index, true);
    expect(left + leftOffset).toBeCloseTo(side, 0);
  }
});

it("what is selected is marked where it stands", () => {
  const text = onPage("חג 25!");
  const at = letters(text);
  const ctx = text.canvas!.getContext();
  const marked: number[] = [];
  ctx.fillRect = (left, _top, width) => void marked.push(left, left + width);
  Object.assign(text, { selectionStart: 1, selectionEnd: 4 });
  text.renderSelection(ctx, text._getCursorBoundaries(1, true));
  [at["2"]!.left, at["2"]!.right, at[" "]!.left, at["ג"]!.right].forEach((x, i) => expect(marked[i]).toBeCloseTo(x, 0));

});

type Arrow = "moveCursorLeft" | "moveCursorRight";

/** The first of the places, and where the key leads from there as often as there are others. */
function ledBy(key: Arrow, text: Textbox, places: number[], keys: KeyboardEventInit = {}): number[] {
  text.selectionStart = text.selectionEnd = places[0]!;
  return places.map((_, index) => (index > 0 && text[key](new KeyboardEvent("keydown", keys)), text.selectionStart));
}

it.each<[Arrow, string, number[]]>([
  ["moveCursorLeft", "חג 25\nדנה", [2, 3, 4, 5, 6, 7]],
  ["moveCursorRight", "חג 25\nדנה", [7, 6, 5, 4, 3, 2, 1]],
  ["moveCursorLeft", "חג\n25\nדנה", [2, 5, 4, 3, 6, 7]],
  ["moveCursorRight", "חג\nab\nדנה", [6, 3, 4, 5, 2, 1]],
  ["moveCursorLeft", "ab\nחג\nדנה", [4, 5, 6, 7, 8, 9, 2, 1]],
  ["moveCursorRight", "חג\nab\ncd", [4, 5, 6, 7, 8, 2, 1]],
  ["moveCursorLeft", "חג\n\n\n**\nדנה", [2, 3, 4, 5, 6, 7, 8, 9]],
  ["moveCursorLeft", "חג\na@b\n\nדנה", [2, 6, 5, 4, 3, 7, 8]],
  ["moveCursorLeft", "חג\n25\n8\nדנה", [2, 5, 4, 3, 7, 6, 8]],
  ["moveCursorLeft", "חג\n7-9 8\nדנה", [2, 3, 4, 5, 6, 7, 8, 9]],
  ["moveCursorLeft", "חג\n*123\n*456\nדנה", [2, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 13]],
])("%s leads through all lines of %j, whichever way each reads", (key, words, places) => {
  expect(ledBy(key, onPage(words), places)).toEqual(places);
});

it.each<[string, number, number[]]>([
  ["חג שמח", 1, [0, 2, 6]],
  ["חג\n  ab cd \nדנה", 500, [0, 2, 11, 8, 5, 3, 12, 15]],
])("with Ctrl, an arrow leads through %j from word to word, and goes on behind spaces", (words, width, places) => {
  expect(ledBy("moveCursorLeft", onPage(words, { width }), places, { ctrlKey: true })).toEqual(places);
});

it.each([[3, 5, [3, 5]], [0, 5, [5, 0]], [3, 9, [9, 3]]])("from a selection, an arrow leads to the end that lies that way: %i to %i", (selectionStart, selectionEnd, ends) => {
  const text = onPage("חג\n25\nדנה");
  const arrived = (["moveCursorLeft", "moveCursorRight"] as const).map((key) => {
    Object.assign(text, { selectionStart, selectionEnd })[key](new KeyboardEvent("keydown"));
    return text.selectionStart;
  });
  expect(arrived).toEqual(ends);
});

it("the record says what it said", () => {
  const stored = (direction?: "rtl") => onPage("חג", direction && { direction }).toObject().direction;
  expect([stored(), stored("rtl")]).toEqual(["ltr", "rtl"]);
});
