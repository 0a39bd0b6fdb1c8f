import { type IText, readingDirection } from "../../model";
import { directionOf, directionsOf, inOrderOfSight } from "../../util/reading-order";
import { caretIndex, goTo, otherEnd } from "../caret";
import { placeBeside } from "../typing-keys";
import { beginsRight } from "./caret-places";
import { letterOrder, type Text, writtenOf } from "./stretches";

/** One that knows on which line its caret is. */
type Editor = IText & Text & { caretLine?: number };

type Way = "left" | "right";

/** As in any text field, the left arrow leads on in a line that reads from the right, whatever its letters are. */
export function goToward(text: Editor, event: KeyboardEvent, way: Way): void {
  const { ctrlKey, shiftKey } = event;
  const [line, first] = [caretIndex(text), otherEnd(text)].map((place) => text.get2DCursorLocation(place).lineIndex) as [number, number];
  const [here, there] = [readsFromRight(text, line), readsFromRight(text, first)];
  // A selection grows on as it began. Where its ends read in different ways, it is left as the text reads.
  const isFromRight = shiftKey ? there && !beganInNumber(text) : ctrlKey || here === there ? here : readingDirection(text) === "rtl";
  const place = placeBeside(text, event, isFromRight === (way === "left") ? "Right" : "Left");
  const isCaret = !shiftKey && text.selectionStart === text.selectionEnd;
  goTo(text, event, isCaret ? placeAmongLines(text, line, place, way) : place);
}

/** Whether keys lead through a line from the right: as its whole paragraph reads, also where a number of that stands alone on the line. */
function readsFromRight(text: Text, line: number): boolean {
  const { levels } = directionsOf(writtenOf(text, line), letterOrder(text, line));
  return beginsRight(text, line, Array.from(levels, (level) => ({ isFromRight: level % 2 === 1 })));
}

/** Whether a selection began behind a digit, with no words on the line: there, it grows as numbers read. */
function beganInNumber(text: Editor): boolean {
  const { lineIndex, charIndex } = text.get2DCursorLocation(otherEnd(text));
  return /\p{Nd}/u.test(text._textLines[lineIndex]![charIndex - 1] ?? "") && !directionOf(writtenOf(text, lineIndex));
}

/**
 * A next line that reads the other way would lead the arrow back, as it does in a text field, and catch it between the two.
 * So it goes to the end of its line first, and from there into the next one, from that line's other end.
 */
function placeAmongLines(text: Editor, line: number, place: number, way: Way): number {
  const next = lineToward(text, line, way);
  const [isOn, isOnInNext] = [line, next ?? line].map((index) => readsFromRight(text, index) === (way === "left")) as [boolean, boolean];
  if (next === line + (isOn ? 1 : -1) && isOnInNext === isOn) return place;
  const last = endOf(text, line, isOn);
  if (text.selectionStart !== last) return isOn ? Math.min(place, last) : Math.max(place, last);
  if (next === undefined) return last;
  // Where no space ends a line, the next one begins at the same place of the text.
  text.caretLine = next;
  return endOf(text, next, !isOnInNext);
}

/** The line that is seen next that way. Lines follow each other as words do within one: where some read the other way, the last of them comes first. */
function lineToward(text: Text, line: number, way: Way): number | undefined {
  const direction = readingDirection(text);
  const lines = inOrderOfSight(text._textLines.map((_, index) => ({ index, level: letterOrder(text, index) === direction ? 0 : 1 })));
  const at = lines.findIndex(({ index }) => index === line);
  return lines[(direction === "rtl") === (way === "left") ? at + 1 : at - 1]?.index;
}

/** The last place of a line, or its first. */
function endOf(text: Text, line: number, isLast: boolean): number {
  const start = text._textLines.slice(0, line).reduce((place, letters, index) => place + letters.length + text.missingNewlineOffset(index), 0);
  return isLast ? start + text._textLines[line]!.length : start;
}
