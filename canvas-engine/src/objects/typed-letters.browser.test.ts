/// <reference types="vite/client" />
import { expect, test } from "vitest";
import { addText, drag, openBoard } from "../canvas/test-board";
import { type IText, Point } from "../model";

/** Other edits: VITE_SEED=7 npm test -- typed-letters */
const given = import.meta.env["VITE_SEED"] as string | undefined;
const EDITS = 100;
const DRAGS = 8;

const COLOURS = ["red", "blue", "green", undefined];
const WORDS = ["a", "Tea", " ", "x y", "\n", "Anna\nund", "\n\nb", "😀", "👩‍👩‍👧 e\u0301", "שלום", "人人生而自由，在尊嚴和權利上", "มนุษย์ทั้งหลายเกิดมา"];

const coloursOf = (text: IText) => text._text.map((letter, index) => (letter === "\n" ? "-" : text.getStyleAtPosition(index).fill));

function open(text: IText): IText {
  text.canvas!.setActiveObject(text);
  text.enterEditing();
  return text;
}

function select(text: IText, start: number, count: number): void {
  text.selectionStart = start;
  text.selectionEnd = Math.min(text._text.length, start + count);
  text._updateTextarea();
}

/** As the browser changes the field that hears the keys. */
const press = (command: string, words?: string) => document.execCommand(command, false, words);
const tellClipboard = (event: string) => document.activeElement!.dispatchEvent(new ClipboardEvent(event));

/** Two texts of several lines, in letters of several colours, and what happens to them: the same for the same seed. */
async function begin(seed: number) {
  let state = seed;
  const upTo = (most: number) => Math.floor(((state = (state * 48271) % 0x7fffffff) / 0x7fffffff) * (most + 1));
  const any = <T>(list: T[]): T => list[upTo(list.length - 1)]!;
  const canvas = await openBoard({ width: 400, height: 800 });
  const texts = [20, 420].map((top) => addText(canvas, "Happy Birthday\ndear Anna 😀", { left: 20, top, fontSize: 20, width: 120 }) as unknown as IText);
  for (const text of texts) for (let at = 0; at < 24; at += 3) text.setSelectionStyles({ fill: any(COLOURS) }, at, at + 1 + upTo(3));
  return { texts, upTo, any };
}

test.each(given ? [Number(given)] : [1, 2, 3, 4])("letters keep their colours while others are written, deleted and pasted: seed %i", async (seed) => {
  const { texts, upTo, any } = await begin(seed);
  let copied = { words: "", colours: [] as unknown[] };
  /** Those that bring letters along answer their colours. */
  const edits = {
    write: () => void press("insertText", any(WORDS)),
    erase: () => void press(any(["delete", "forwardDelete"])),
    cut(text: IText) {
      const { selectionStart: start, selectionEnd: end } = text;
      if (start === end) return;
      copied = { words: text.getSelectedText(), colours: coloursOf(text).slice(start, end) };
      tellClipboard("cut");
      press("delete");
    },
    paste() {
      if (!copied.words) return undefined;
      tellClipboard("paste");
      press("insertText", copied.words);
      return copied.colours;
    },
  };
  for (let edit = 0; edit < EDITS; edit += 1) {
    const text = open(any(texts));
    const start = upTo(text._text.length);
    select(text, start, any([0, upTo(6)]));
    const [before, words] = [coloursOf(text), text.text];
    const name = any(Object.keys(edits) as (keyof typeof edits)[]);
    const brought = edits[name](text);
    const [after, caret] = [coloursOf(text), text.selectionStart];
    const from = Math.min(start, caret);
    const behind = before.slice(before.length - (after.length - caret));
    expect(after, `${edit}: ${name} at ${start}, ${JSON.stringify([words, text.text])}`).toEqual([...before.slice(0, from), ...(brought ?? after.slice(from, caret)), ...behind]);
  }
});

test.each(given ? [Number(given)] : [1, 2])("words take their colours along when they are dragged: seed %i", async (seed) => {
  const { texts, upTo, any } = await begin(seed);
  const placeOf = (text: IText, index: number) => {
    const { left, leftOffset, top, topOffset } = text._getCursorBoundaries(index, true);
    return new Point(left + leftOffset + 2, top + topOffset + 10).transform(text.calcTransformMatrix());
  };
  for (let move = 0; move < DRAGS; move += 1) {
    const [text, target] = [open(any(texts)), any(texts)];
    const [start, place] = [upTo(text._text.length), upTo(target._text.length)];
    select(text, start, 1 + upTo(5));
    const { selectionEnd: end } = text;
    const words = text.getSelectedText();
    // A break at the end gives way to one that is there already.
    if (!words || words.endsWith("\n") || (text === target && place >= start && place <= end)) continue;
    const [before, there] = [coloursOf(text), coloursOf(target)];
    const left = before.toSpliced(start, end - start);
    text.canvas!.renderAll();
    await drag(text.canvas!, placeOf(text, start), placeOf(target, place));
    const what = `${move}: ${start} to ${end}, ${JSON.stringify([words, text.text, target.text])}`;
    expect(target.getSelectedText(), what).toBe(words);
    expect(coloursOf(target), what).toEqual((text === target ? left : there).toSpliced(target.selectionStart, 0, ...before.slice(start, end)));
    if (text !== target) expect(coloursOf(text), what).toEqual(left);
  }
});

test.each<[string, number, number, string[], unknown[]]>([
  ["into a word", 2, 0, ["n"], ["red"]],
  ["in front of a word", 7, 0, ["x"], [undefined]],
  ["behind it, on a line of its own", 12, 0, ["\n", "x"], ["-", "blue"]],
  ["in place of a word", 7, 5, ["To", "m"], ["blue", "blue", "blue"]],
  ["at a line's start, as a letter of the word there", 0, 0, ["J"], ["red"]],
  ["at a line's start, as further words", 0, 0, ["J & "], Array(4).fill(undefined)],
  ["where everything was deleted", 0, 12, ["", "Mi", "a"], ["red", "red", "red"]],
])("what is written %s looks like what it belongs to", async (_where, start, count, written, colours) => {
  const text = addText(await openBoard(), "Anna & Jonas", { styles: { 0: Object.fromEntries([..."rrrr---bbbbb"].map((colour, at) => [at, { r: { fill: "red" }, b: { fill: "blue" } }[colour] ?? {}])) } }) as unknown as IText;
  select(open(text), start, count);
  for (const letters of written) press(letters ? "insertText" : "delete", letters);
  expect(coloursOf(text).slice(start, text.selectionStart)).toEqual(colours);
});
