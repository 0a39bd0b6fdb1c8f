import { type IText, readingDirection } from "../../model";
import { directionOf, inOrderOfSight } from "../../util/reading-order";
import { choose, goTo } from "../caret";
import { caretAt, columnAt, nextPlace, type Pointed } from "./caret-places";
import { lineDirection, type Text } from "./stretches";

/** One that knows on which line its caret is. */
type Editor = IText & Text & Pointed & { caretLine?: number };

type Way = "left" | "right";

/** Leads the way that an arrow points, as one sees the letters: a step, or to that end of what is selected. */
export function goToward(text: Editor, event: KeyboardEvent, way: Way): void {
  if (text.selectionStart < text.selectionEnd) return goTo(text, event, endToward(text, way));
  const { lineIndex, charIndex } = text.get2DCursorLocation(text.selectionStart);
  const next = nextPlace(text, lineIndex, charIndex, way);
  if (!next) return goBeyond(text, event, lineIndex, way);
  const start = text.selectionStart - charIndex;
  goTo(text, event, start + next.column);
  if (next.behindNumber) text.behindNumber = { caret: start + next.column, place: start + next.behindNumber };
}

/** From the last place that way, the caret goes on in the next line, which it enters from the other side. */
function goBeyond(text: Editor, event: KeyboardEvent, lineIndex: number, way: Way): void {
  const next = lineToward(text, lineIndex, way);
  if (next === undefined) return;
  // Where no space ends a line, the next one begins at the same place of the text.
  text.caretLine = next;
  const start = text._textLines.slice(0, next).reduce((place, letters, line) => place + letters.length + text.missingNewlineOffset(line), 0);
  goTo(text, event, start + columnAt(text, next, way === "left" ? Infinity : -Infinity));
}

/** What stands within numbers. */
const OF_NUMBERS = /^[\p{Nd}.,:/%+-]/u;

/** Behind a number that an arrow has passed, digits go on with it, and what is deleted is its own. All else belongs to the words beside it. */
export function goOnWithNumber(text: Editor, { inputType, data }: InputEvent): void {
  const { behindNumber, selectionStart, selectionEnd } = text;
  if (selectionStart < selectionEnd || selectionStart !== behindNumber?.caret) return;
  const isTyped = inputType === "insertText" && data !== null && (OF_NUMBERS.test(data) || directionOf(data) === "ltr");
  if (!isTyped && !inputType.startsWith("delete")) return;
  choose(text, behindNumber.place, behindNumber.place);
  text.isBesideLast = true;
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
