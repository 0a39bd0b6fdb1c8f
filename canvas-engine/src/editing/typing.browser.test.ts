import { userEvent } from "vitest/browser";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { addText, drag, FONT, openBoard, press } from "../canvas/test-board";
import { CurvedText } from "../lib/curved-text/curved-text";
import type { Canvas } from "../model";
import { caretEnds, caretIndex } from "../objects/caret";
import { lettersOf } from "../objects/reading-order/caret-places";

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

it.each([undefined, "force_uppercase"])("a centred box grows to both sides for a long word that is typed, and goes back once that is deleted: %s", async (zunForceText) => {
  const object = addText(canvas, "ONE TWO THREE", { left: 300, top: 20, width: 150, textAlign: "center", zunForceText });
  canvas.setActiveObject(object);
  object.enterEditing();
  const { textLines, width, left } = object;
  const { x } = object.getCenterPoint();
  await userEvent.keyboard("congratulations");
  expect(object.width).toBeGreaterThan(width);
  expect(object.getCenterPoint().x).toBeCloseTo(x);
  await userEvent.keyboard("{Backspace}".repeat(15));
  expect(object).toMatchObject({ textLines, width, left });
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

it.each([
  ["{ArrowLeft}", "חג\u200bשמח"],
  ["{Shift>}{ArrowLeft}{/Shift}", "חג\n25\nדנה"],
  ["{Control>}{ArrowLeft}{/Control}", "חג\n25\nדנה"],
])("%s leads through %j, whatever ends a line, and whichever way it reads", async (key, words) => {
  const object = addText(canvas, words, { left: 50, top: 20, width: 1 });
  canvas.setActiveObject(object);
  object.enterEditing();
  await userEvent.keyboard(key.repeat(words.length + 1));
  expect([object.textLines.length > 1, caretIndex(object as never)]).toEqual([true, words.length]);
});

it("a number that ends a Hebrew line is chosen and changed where somebody clicks", async () => {
  const number = addText(canvas, "25").getLineWidth(0);
  canvas.clear();
  const object = addText(canvas, "חג 25", { left: 0, top: 20, width: 500 });
  canvas.setActiveObject(object);
  object.enterEditing();
  const position = { x: number - 3, y: 40 };
  await press(canvas, position);
  await userEvent.keyboard("{Backspace}8");
  expect(object.text).toBe("חג 28");
  await userEvent.dblClick(canvas.upperCanvasEl, { position });
  expect(object.getSelectedText()).toBe("28");
});

it.each(["050-25", "+97225", "*25", "05 25"])("in %s on a line of its own, Shift and the left arrow mark digits from where somebody clicks", async (number) => {
  const object = addText(canvas, `חג\n${number}\nדנה`, { left: 0, top: 20, width: 500 });
  canvas.setActiveObject(object);
  object.enterEditing();
  const last = lettersOf(object as never, 1).at(-1)!;
  await press(canvas, { x: last.right - 3, y: 20 + object.getHeightOfLine(0) * 1.5 });
  await userEvent.keyboard("{Shift>}{ArrowLeft}{ArrowLeft}{/Shift}");
  expect(object.getSelectedText()).toBe("25");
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

/** In order: each from where the one before led. */
const KEYS = [
  ...["{ArrowLeft}", "{ArrowRight}"].flatMap((arrow) => Array.from({ length: 9 }, () => arrow)),
  ...["{Control>}{ArrowRight}{/Control}", "{Control>}{ArrowRight}{/Control}", "{ArrowRight}", "{Shift>}{ArrowLeft}{/Shift}", "{Control>}{ArrowLeft}{/Control}"],
  ...["{Control>}{ArrowRight}{/Control}", "{Control>}{Shift>}{ArrowLeft}{/Shift}{/Control}", "{Control>}{Shift>}{ArrowRight}{/Shift}{/Control}"],
  ...["{ArrowUp}", "{Shift>}{ArrowRight}{/Shift}", "{Shift>}{End}{/Shift}", "{Control>}{Shift>}{ArrowLeft}{/Shift}{/Control}", "{ArrowLeft}", "{Control>}{Delete}{/Control}"],
  ...["{Control>}{End}{/Control}", "{Shift>}{ArrowUp}{/Shift}", "{ArrowDown}", "{Shift>}{Home}{/Shift}", "{ArrowUp}", "{Control>}{Shift>}{End}{/Shift}{/Control}", "{ArrowUp}", "x"],
];

it.each([
  ...["4.80 € for Zoë's  tea\nat ten", "mother-in-law, 10:30\nHi 🎉👩‍👩‍👧 you", "  Wait... 10\u00a0€ -- now?!  "],
  ...["חג 25.6, טל: 050-1234567 דנה", "الهاتف 050 أو a@b.example هنا"],
])("the keys lead where they do in any text field: %j", async (words) => {
  const object = addText(canvas, words, { left: 0, top: 0, width: 600 });
  const field = document.body.appendChild(document.createElement("textarea"));
  Object.assign(field, { value: words, dir: "auto", style: `font: 40px "${FONT}"; width: 600px` });
  const typed = async (read: () => unknown) => {
    const places = [];
    for (const key of KEYS) {
      await userEvent.keyboard(key);
      places.push([key, read()]);
    }
    return places;
  };
  field.focus();
  field.setSelectionRange(0, 0);
  const expected = await typed(() => [field.value, field.selectionStart, field.selectionEnd]);
  canvas.setActiveObject(object);
  object.enterEditing();
  const { hiddenTextarea: keyboard } = object;
  expect(await typed(() => [object.text, keyboard!.selectionStart, keyboard!.selectionEnd])).toEqual(expected);
});

describe("the mouse", () => {
  let object: ReturnType<typeof addText>;
  beforeEach(() => {
    object = addText(canvas, "Tea 4.80 € to go\nCake", { left: 0, top: 0, width: 600 });
    canvas.setActiveObject(object);
    object.enterEditing();
  });
  /** So far to the right of a letter's left edge. */
  const beside = (letter: number, by = 0) => ({ x: object._getCursorBoundaries(letter, true).leftOffset + by, y: 20 });
  const send = (type: string, { x, y }: { x: number; y: number }, detail: number, buttons = 1) =>
    canvas.upperCanvasEl.dispatchEvent(new MouseEvent(type, { clientX: x, clientY: y, detail, buttons, bubbles: true }));

  it.each([
    [4, 10, "4.80 "],
    [10, 4, " 4.80 €"],
  ])("chooses from letter %i to %i, and Shift and an arrow go on from there", async (from, to, chosen) => {
    await drag(canvas, beside(from), beside(to));
    await userEvent.keyboard("{Shift>}{ArrowLeft}{/Shift}");
    expect(object.getSelectedText()).toBe(chosen);
  });

  it.each<[string, number, number, string]>([
    ["a price", 5, 3, "4.80"],
    ["its last letter's right half", 8, -3, "4.80"],
    ["the left half of a space", 8, 3, "4.80"],
    ["the room behind a line", 16, 20, ""],
  ])("chooses by a double click on %s", async (_, letter, by, chosen) => {
    await userEvent.dblClick(canvas.upperCanvasEl, { position: beside(letter, by) });
    expect(object.getSelectedText()).toBe(chosen);
  });

  it.each<[string, number, number, number, string]>([
    ["behind the line", 6, 16, 50, "4.80 € to go"],
    ["to the next word's first letter", 1, 4, 3, "Tea 4.80"],
    ["back", 4, 1, 0, "Tea 4.80"],
  ])("chooses whole words when a double click is drawn on %s", (_, from, to, by, chosen) => {
    for (const detail of [1, 2]) {
      send("mousedown", beside(from, 3), detail);
      if (detail === 2) send("mousemove", beside(to, by), 0);
      send("mouseup", beside(detail === 2 ? to : from, detail === 2 ? by : 3), detail);
    }
    send("dblclick", beside(to, by), 2);
    expect(object.getSelectedText()).toBe(chosen);
  });

  it("chooses nothing more once it was let go beside the page, where nobody heard of it", () => {
    send("mousedown", beside(8), 1);
    send("mousemove", { x: 900, y: 20 }, 0);
    for (const buttons of [0, 1]) send("mousemove", beside(5), 0, buttons);
    expect(object.getSelectedText()).toBe(" € to go");
  });

  it("puts the caret where it points in flipped texts, too", async () => {
    object.set({ flipX: true });
    // There, its second line begins at the right.
    await press(canvas, { x: 598, y: 70 });
    await userEvent.keyboard("x");
    expect(object.text).toBe("Tea 4.80 € to go\nxCake");
  });

  it("opens a text with Shift where it points, and chooses nothing", async () => {
    object.exitEditing();
    await userEvent.keyboard("{Shift>}");
    await press(canvas, beside(3));
    await userEvent.keyboard("{/Shift}x");
    expect(object.text).toMatch(/^Teax 4/);
  });

  it("adds to a word as a whole with Shift, and takes from a whole text", async () => {
    await userEvent.dblClick(canvas.upperCanvasEl, { position: beside(6) });
    await userEvent.keyboard("{Shift>}");
    await press(canvas, beside(1));
    await userEvent.keyboard("{/Shift}{Shift>}{ArrowRight}{/Shift}");
    expect(object.getSelectedText()).toBe("a 4.80");
    await userEvent.keyboard("{Control>}a{/Control}{Shift>}");
    await press(canvas, beside(6));
    await userEvent.keyboard("{/Shift}");
    expect(object.getSelectedText()).toBe("Tea 4.");
    // It can be seen.
    expect(canvas.contextTop.getImageData(5, 5, 1, 1).data[3]).toBeGreaterThan(0);
  });
});

it("a click selects a text that was chosen with Shift before, and doesn't open it", async () => {
  const [, text] = [120, 20].map((top) => addText(canvas, "HHHH", { left: 50, top }));
  await press(canvas, { x: place.x, y: 145 });
  await userEvent.keyboard("{Shift>}");
  await press(canvas, place);
  await userEvent.keyboard("{/Shift}");
  expect(canvas.getActiveObjects()).toHaveLength(2);
  await press(canvas, { x: 500, y: 300 });
  await press(canvas, place);
  expect(canvas.getActiveObject()).toBe(text);
  expect(text.isEditing).toBeFalsy();
});

it("the caret blinks once chosen letters are replaced", async () => {
  const object = addText(canvas, "HHHH", { left: 50, top: 20 });
  await edit();
  await userEvent.keyboard("{Control>}a{/Control}x");
  await vi.waitFor(() => expect(object["_currentCursorOpacity"]).toBeLessThan(1), 10_000);
});

it("Tab leaves a gap in place of what is selected, Shift+Tab changes nothing, and the typing goes on", async () => {
  const object = addText(canvas, "HHHH", { left: 50, top: 20 });
  await edit();
  await userEvent.keyboard("{End}{Shift>}{ArrowLeft}{Tab}{/Shift}{Tab}5{Backspace}6");
  expect(object.text).toBe("HHH    6");
});

it.each(["HHHH", "H\tHH"])("what is copied is as large as the text that it is pasted into, and keeps the colours of its letters: %j", async (words) => {
  const object = addText(canvas, words, { left: 50, top: 20, styles: { 0: { 0: { fill: "red" } } } });
  await edit();
  object.selectAll();
  await userEvent.copy();
  await userEvent.keyboard("{End}");
  await userEvent.paste();
  expect(object.text).toBe(words + words);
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
