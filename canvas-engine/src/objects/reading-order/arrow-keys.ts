import { type IText, readingDirection } from "../../model";
import { inOrderOfSight } from "../../util/reading-order";
import { caretIndex, otherEnd } from "../caret";
import { placeBeside } from "../typing-keys";
import { keyDirection, lineDirection, type Text } from "./stretches";

/** One that knows on which line its caret is. */
type Editor = IText & Text & { caretLine?: number };

type Way = "left" | "right";

/** Where an arrow leads: as in any text field, the left one goes on in a line that reads from the right, whatever its letters are. */
export function placeToward(text: Editor, event: KeyboardEvent, way: Way): number {
  const [line, first] = [caretIndex(text), otherEnd(text)].map((place) => text.get2DCursorLocation(place).lineIndex) as [number, number];
  // A selection grows on as it began, and is left as the text reads if it has several lines.
  const direction = event.shiftKey || line === first ? keyDirection(text, first) : readingDirection(text);
  const place = placeBeside(text, event, leadsOn(direction, way) ? "Right" : "Left");
  return event.shiftKey || text.selectionStart < text.selectionEnd ? place : placeAmongLines(text, line, place, way);
}

/**
 * A next line that reads the other way would lead the arrow back, as it does in a text field, and catch it between the two.
 * So it goes to the end of its line first, and from there into the next one, from that line's other end.
 */
function placeAmongLines(text: Editor, line: number, place: number, way: Way): number {
  const next = lineToward(text, line, way);
  const [isOn, isOnInNext] = [line, next ?? line].map((index) => leadsOn(keyDirection(text, index), way)) as [boolean, boolean];
  if (next === line + (isOn ? 1 : -1) && isOnInNext === isOn) return place;
  const last = endOf(text, line, isOn);
  if (text.selectionStart !== last) return isOn ? Math.min(place, last) : Math.max(place, last);
  if (next === undefined) return last;
  // Where no space ends a line, the next one begins at the same place of the text.
  text.caretLine = next;
  return endOf(text, next, !isOnInNext);
}

const leadsOn = (direction: string, way: Way) => (direction === "rtl") === (way === "left");

/** The line that is seen next that way. Lines follow each other as words do within one: where some read the other way, the last of them comes first. */
function lineToward(text: Text, line: number, way: Way): number | undefined {
  const direction = readingDirection(text);
  const lines = inOrderOfSight(text._textLines.map((_, index) => ({ index, level: lineDirection(text, index) === direction ? 0 : 1 })));
  const at = lines.findIndex(({ index }) => index === line);
  return lines[leadsOn(direction, way) ? at + 1 : at - 1]?.index;
}

/** The last place of a line, or its first. */
function endOf(text: Text, line: number, isLast: boolean): number {
  const start = text._textLines.slice(0, line).reduce((place, letters, index) => place + letters.length + text.missingNewlineOffset(index), 0);
  return isLast ? start + text._textLines[line]!.length : start;
}
