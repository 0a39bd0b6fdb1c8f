import { type FabricText, readingDirection, util } from "../../model";
import { type Direction, directionsOf, inOrderOfSight, isArabicLetter, readsRightToLeft } from "../../util/reading-order";
import { canvasOf } from "../../util/surface";

/** What the object model keeps to itself. */
export type Text = FabricText & {
  _unwrappedTextLines: string[][];
  _styleMap?: Record<number, { line: number }>;
  _getWidthOfCharSpacing(): number;
};

/** Part of a line that is drawn at once: in one look and one direction. */
export interface Stretch {
  /** The place of its first letter in the line as written. */
  at: number;
  letters: string[];
  /** What is drawn: where a word is cut, its letters still join. */
  shown: string;
  level: number;
  direction: Direction;
  /** From the line's left end. */
  left: number;
  width: number;
  /** For the object model, which counts a stretch as a letter. */
  kernedWidth: number;
}

/** Whether the letters of a text stand in another order than the object model takes them for. On a path they are in order already. */
export const hasOwnOrder = (text: FabricText): boolean => !text.path && (readsRightToLeft(text.text) || readingDirection(text) === "rtl");

/** How a line reads: as the first letter between two breaks does. */
export function lineDirection(text: Text, line: number): Direction {
  const written = text._unwrappedTextLines[text._styleMap?.[line]?.line ?? line] ?? [];
  return readingDirection(text, written.join(""));
}

/** A line's stretches as they are seen, from left to right. A line in one look may stay whole: the browser orders its words. */
export function stretchesOf(text: Text, line: number, mayStayWhole = true): Stretch[] {
  // The object model measures a line when it first needs to.
  text.getLineWidth(line);
  const letters = text._textLines[line]!;
  const isJustified = text.textAlign.includes("justify");
  const base = lineDirection(text, line);
  const isWhole = mayStayWhole && !isJustified && text.charSpacing === 0 && text.isEmptyStyles(line);
  const { levels } = isWhole ? { levels: [] } : directionsOf(letters.join(""), base);
  const stretches: Stretch[] = [];
  let unit = 0;
  letters.forEach((letter, at) => {
    const level = levels[unit] ?? 0;
    const last = stretches.at(-1);
    if (last && (isWhole || (last.level === level && !endsBefore(text, line, at)))) last.letters.push(letter);
    else stretches.push({ at, letters: [letter], shown: "", level, direction: isWhole ? base : level % 2 ? "rtl" : "ltr", left: 0, width: 0, kernedWidth: 0 });
    unit += letter.length;
  });
  for (const stretch of stretches) {
    const { at, letters: own } = stretch;
    const end = at + own.length;
    stretch.shown = (isCut(letters, at) ? JOINER : "") + own.join("") + (isCut(letters, end) ? JOINER : "");
    stretch.width = widthOf(text, line, stretch) + (areOneWord(letters[end - 1], letters[end]) ? 0 : text._getWidthOfCharSpacing());
  }
  if (isJustified) fillLine(text, line, stretches);
  return placed(inOrderOfSight(stretches));
}

/** Whether two letters belong to an Arabic word, whose letters join: no room is left between them. */
export const areOneWord = (before = "", letter = ""): boolean => isArabicLetter(before) && isArabicLetter(letter);

const isSpace = (letter: string) => letter.trim() === "";

/** Whether a letter looks other than the one before, or stands apart from it. */
function endsBefore(text: Text, line: number, at: number): boolean {
  const [before, letter] = [text._textLines[line]![at - 1]!, text._textLines[line]![at]!];
  if (text.charSpacing !== 0 && !areOneWord(before, letter)) return true;
  if (text.textAlign.includes("justify") && (isSpace(before) || isSpace(letter))) return true;
  return util.hasStyleChanged(text.getCompleteStyleDeclaration(line, at - 1), text.getCompleteStyleDeclaration(line, at), true);
}

/** Makes Arabic letters join what isn't there. */
const JOINER = "\u200d";

/** Arabic letters that the next one doesn't join. */
const LAST_IN_JOIN = /^[\u0621-\u0625\u0627\u0629\u062f-\u0632\u0648\u0671-\u0673\u0675-\u0677\u0688-\u0699\u06c0\u06c3-\u06cb\u06cd\u06cf\u06d2\u06d3\u06d5\u06ee\u06ef]/;

/** Whether letters that join would be drawn apart before this one. */
const isCut = (letters: string[], at: number) => areOneWord(letters[at - 1], letters[at]) && !LAST_IN_JOIN.test(letters[at - 1]!) && !letters[at]!.startsWith("\u0621");

let measuring: CanvasRenderingContext2D | undefined;

function widthOf(text: Text, line: number, { at, shown, direction }: Stretch): number {
  measuring ??= canvasOf(1, 1)[1];
  measuring.direction = direction;
  measuring.font = text._getFontDeclaration(text.getCompleteStyleDeclaration(line, at));
  return measuring.measureText(shown).width;
}

/** The spaces of a justified line take what its words leave. */
function fillLine(text: Text, line: number, stretches: Stretch[]): void {
  const spaces = stretches.filter(({ shown }) => isSpace(shown));
  const room = text.__charBounds[line]!.reduce((sum, { kernedWidth }) => sum + kernedWidth, 0);
  const rest = room - stretches.reduce((sum, { width }) => sum + width, 0);
  for (const space of spaces) space.width += rest / spaces.length;
}

function placed(stretches: Stretch[]): Stretch[] {
  let left = 0;
  for (const stretch of stretches) {
    Object.assign(stretch, { left, kernedWidth: stretch.width });
    left += stretch.width;
  }
  return stretches;
}
