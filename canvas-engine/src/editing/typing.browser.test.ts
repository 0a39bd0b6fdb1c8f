import { userEvent } from "vitest/browser";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { addText, openBoard, press } from "../canvas/test-board";
import { CurvedText } from "../lib/curved-text/curved-text";
import type { Canvas } from "../model";
import { caretEnds } from "../objects/caret";

let canvas: Canvas;
beforeEach(async () => {
  canvas = await openBoard();
});

const place = { x: 120, y: 45 };
const edit = async () => {
  await press(canvas, place);
  await press(canvas, place);
};

it.each([
  ["force_uppercase", "Straße", "STRASSE"],
  ["force_lowercase", "ABC", "abc"],
])("%s: typing %s gives %s", async (zunForceText, typed, text) => {
  const object = addText(canvas, "HHHH", { left: 50, top: 20, zunForceText });
  await edit();
  object.selectAll();
  await userEvent.keyboard(typed);
  expect(object.text).toBe(text);
});

it("a curved text shows its letters in the case that it keeps, too", () => {
  const text = new CurvedText("", { zunElementType: "text", zunForceText: "force_uppercase" } as object);
  canvas.add(text);
  canvas.setActiveObject(text);
  text.setText("ab");
  canvas.fire("text:changed", { target: text as never });
  expect(text.letters.map((letter) => letter.text)).toEqual(["A", "B"]);
});

it.each([
  ['{"0":{"0":{"fill":"red"}}}', { 0: { 0: { fill: "red" } } }],
  ["{}", {}],
  ["not JSON", {}],
])("character styles pinned as %s are back after typing", async (zunMultipleStyles, styles) => {
  const object = addText(canvas, "HHHH", { left: 50, top: 20, zunMultipleStyles });
  await edit();
  await userEvent.keyboard("{End}x");
  expect(object.toObject().styles).toEqual(styles);
});

it.each([
  ["{End}", [8, 8]],
  ["{Home}", [5, 5]],
  ["{Shift>}{End}{/Shift}", [2, 8]],
  ["{Shift>}{Home}{/Shift}", [2, 5]],
  ["{Control>}{End}{/Control}", [12, 12]],
  ["{Control>}{Home}{/Control}", [0, 0]],
])("%s leads to the end of the line that is shown, also from a selection", async (key, selected) => {
  // Its width breaks it after each word; the last letters stand behind a break of its own.
  const object = addText(canvas, "HHHH HHH\nHHH", { left: 50, top: 20, width: 120 });
  expect(object.textLines).toEqual(["HHHH", "HHH", "HHH"]);
  await edit();
  object.setSelectionStart(2);
  object.setSelectionEnd(6);
  await userEvent.keyboard(key);
  expect([object.selectionStart, object.selectionEnd]).toEqual(selected);
});

/** Whatever font the browser finds for it, and however wide its letters are, it has several lines. */
function openSentence(settings: object) {
  const object = addText(canvas, "人人生而自由在尊嚴和權利上一律平等他們賦有理性和良心", { left: 50, top: 20, ...settings });
  canvas.setActiveObject(object);
  object.enterEditing();
  return object;
}

describe("where no space ends a line, the caret stays on the line where it was put", () => {

  it.each([
    ["{ArrowDown}{Home}", "start"],
    ["{ArrowDown}{End}", "end"],
    ["{ArrowDown}{End}{End}{ArrowLeft}{ArrowRight}", "end"],
    ["{ArrowDown}{Home}{Home}{ArrowRight}{ArrowLeft}", "start"],
    ["{ArrowDown}{Home}{ArrowDown}{ArrowUp}", "start"],
    ["{ArrowDown}{End}{Shift>}{Home}{/Shift}", "start"],
  ])("%s leads to the second line's %s", async (keys, side) => {
    const object = openSentence({ width: 100 });
    await userEvent.keyboard(keys);
    expect(object.get2DCursorLocation()).toEqual({ lineIndex: 1, charIndex: side === "start" ? 0 : object._textLines[1]!.length });
  });

  it("also by the mouse, and what is typed at its end follows what stands there", async () => {
    const object = openSentence({ width: 100 });
    const [first, second] = object._textLines as [string[], string[]];
    const middleOf = (line: number) => 20 + object.getHeightOfLine(0) * (line + 0.5);
    await press(canvas, { x: 51, y: middleOf(1) });
    expect(object.get2DCursorLocation()).toEqual({ lineIndex: 1, charIndex: 0 });
    await press(canvas, { x: 149, y: middleOf(0) });
    expect(object.get2DCursorLocation()).toEqual({ lineIndex: 0, charIndex: first.length });
    await userEvent.keyboard("i");
    expect(object.text.startsWith(`${first.join("")}i${second.join("")}`)).toBe(true);
  });
});

it("a selection is marked on the lines of its letters only", async () => {
  const object = openSentence({ width: 100, textAlign: "justify" });
  await userEvent.keyboard("{ArrowDown}{Home}{Shift>}{ArrowDown}{/Shift}");
  const marked = vi.spyOn(canvas.contextTop, "fillRect");
  object.renderCursorOrSelection();
  expect(marked.mock.calls.filter(([, , width]) => width > 0)).toHaveLength(1);
});

it("a double click chooses one word of a sentence without spaces", async () => {
  const object = openSentence({ width: 1200, fontSize: 20 });
  const letter = object.getLineWidth(0) / object.text.length;
  // The right half of its last letter.
  await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 50 + letter * 5.8, y: 30 } });
  expect(object.getSelectedText()).toBe("自由");
});

it("the word that is being typed is one of the sentence's, not all that stands before the caret", () => {
  const object = openSentence({ width: 1000 });
  object.setSelectionStart(6);
  object.setSelectionEnd(6);
  const { caret, wordStart } = caretEnds(object as never);
  const letter = object.getLineWidth(0) / object.textLines[0]!.length;
  expect(caret[0]!.x - wordStart[0]!.x).toBeCloseTo(2 * letter);
});

it("Up leads from a selection to the text's start, and the next key replaces nothing", async () => {
  const object = addText(canvas, "HHHH", { left: 50, top: 20 });
  await edit();
  object.selectAll();
  await userEvent.keyboard("{ArrowUp}x");
  expect(object.text).toBe("xHHHH");
});

it("Tab leaves a gap in place of what is selected, Shift+Tab changes nothing, and the typing goes on", async () => {
  const object = addText(canvas, "HHHH", { left: 50, top: 20 });
  await edit();
  await userEvent.keyboard("{End}{Shift>}{ArrowLeft}{Tab}{/Shift}{Tab}5{Backspace}6");
  expect(object.text).toBe("HHH    6");
});

it("a copied word is as large as the text that it is pasted into, and keeps the colour of its letter", async () => {
  const object = addText(canvas, "HHHH", { left: 50, top: 20, styles: { 0: { 0: { fill: "red" } } } });
  await edit();
  object.selectAll();
  await userEvent.copy();
  await userEvent.keyboard("{End}");
  await userEvent.paste();
  expect(object.text).toBe("HHHHHHHH");
  expect(object.styles).toEqual({ 0: { 0: { fill: "red" }, 4: { fill: "red" } } });
});

describe("the placeholder of a new text", () => {
  it("goes when editing begins and comes back when nothing was typed, which is no change", async () => {
    const object = addText(canvas, "Enter text here...", { left: 50, top: 20, width: 500 });
    const modified = vi.fn();
    canvas.on("object:modified", modified);
    await edit();
    expect(object.text).toBe("");
    await press(canvas, { x: 500, y: 350 });
    expect(object.text).toBe("Enter text here...");
    expect(modified).not.toHaveBeenCalled();
  });

  it("is replaced as a whole where it is real words, by who opens it with a double click", async () => {
    const object = addText(canvas, "New text", { left: 50, top: 20 });
    const open = () => userEvent.dblClick(canvas.upperCanvasEl, { position: place });
    await open();
    await userEvent.keyboard("Tea at three");
    expect(object.text).toBe("Tea at three");
    await open();
    expect(object.getSelectedText()).toBe("Tea");
  });

  it("gives way to what is typed", async () => {
    const object = addText(canvas, "Enter text here...", { left: 50, top: 20, width: 500 });
    await edit();
    await userEvent.keyboard("Hi");
    await press(canvas, { x: 500, y: 350 });
    expect(object.text).toBe("Hi");
  });
});
