import { type IText, readingDirection } from "../../model";
import { directionOf, inOrderOfSight } from "../../util/reading-order";
import { choose, goTo, write } from "../caret";
import { caretAt, columnAt, placeBeside, type Pointed } from "./caret-places";
import { lineDirection, type Text } from "./stretches";

/** One that knows on which line its caret is. */
type Editor = IText & Text & Pointed & { caretLine?: number };

type Way = "left" | "right";

/** Leads the way that an arrow points, as one sees the letters: a step, or to that end of what is selected. */
export function goToward(text: Editor, event: KeyboardEvent, way: Way): void {
  if (text.selectionStart < text.selectionEnd) return goTo(text, event, endToward(text, way));
  const { lineIndex, charIndex } = text.get2DCursorLocation(text.selectionStart);
  const next = placeBeside(text, lineIndex, charIndex, way);
  if (!next) return goTo(text, event, placeBeyond(text, lineIndex, way));
  const { column, isBesideLast, forWords } = next;
  const start = text.selectionStart - charIndex;
  goTo(text, event, start + column, { isBesideLast, wordsPlace: forWords === undefined ? undefined : start + forWords });
}

/** Typed behind a number that was passed, words would be seen on its other side. A line that begins with it moves down whole. */
export function leaveNumber(text: Editor, event: InputEvent): void {
  const { wordsPlace } = text;
  text.wordsPlace = undefined;
  const typed = { insertText: event.data, insertLineBreak: "\n" }[event.inputType];
  if (wordsPlace === undefined || !typed) return;
  const isForWords = typed === "\n" ? text.get2DCursorLocation(wordsPlace).charIndex === 0 : directionOf(typed) === "rtl";
  if (!isForWords) return;
  // Where an input method writes, the browser would put the caret back.
  event.preventDefault();
  event.stopImmediatePropagation();
  choose(text, wordsPlace, wordsPlace);
  write(text, typed);
}

/** From the last place that way, the caret goes on in the next line, which it enters from the other side. */
function placeBeyond(text: Editor, lineIndex: number, way: Way): number {
  const next = lineToward(text, lineIndex, way);
  if (next === undefined) return text.selectionStart;
  // Where no space ends a line, the next one begins at the same place of the text.
  text.caretLine = next;
  const start = text._textLines.slice(0, next).reduce((place, letters, line) => place + letters.length + text.missingNewlineOffset(line), 0);
  return start + columnAt(text, next, way === "left" ? Infinity : -Infinity);
}

/** Lines follow each other as words do within one: where some read the other way, the last of them comes first. */
function lineToward(text: Editor, lineIndex: number, way: Way): number | undefined {
  const direction = readingDirection(text);
  const lines = inOrderOfSight(text._textLines.map((_, line) => ({ line, level: lineDirection(text, line) === direction ? 0 : 1 })));
  const at = lines.findIndex(({ line }) => line === lineIndex);
  return lines[(direction === "rtl") === (way === "left") ? at + 1 : at - 1]?.line;
}

function endToward(text: Editor, way: Way): number {
  const [start, end] = [text.get2DCursorLocation(text.selectionStart), text.get2DCursorLocation(text.selectionEnd)];
  const [from, to] = [start, end].map(({ lineIndex, charIndex }) => caretAt(text, lineIndex, charIndex)) as [number, number];
  const isFromRight = start.lineIndex === end.lineIndex ? to <= from : readingDirection(text) === "rtl";
  return isFromRight === (way === "left") ? text.selectionEnd : text.selectionStart;
}
