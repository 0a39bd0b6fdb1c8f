import { type FabricText, readingDirection, util } from "../../model";
import { type Direction, directionsOf, inOrderOfSight, isArabicLetter, readsBothWays, readsRightToLeft } from "../../util/reading-order";
import { canvasOf } from "../../util/surface";
import { withProps } from "../../util/with-props";

/** What the object model keeps to itself. */
export type Text = FabricText & {
  _unwrappedTextLines: string[][];
  _styleMap?: Record<number, { line: number; offset: number }>;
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

/** Each word of a text asks. */
let known = { words: "", areJoined: false };

const measured = { isOneByOne: false };

/** As texts were measured before: each letter by itself, though they join. */
export const oneByOne = <T>(measure: () => T): T => withProps(measured, { isOneByOne: true }, measure);

/** Whether a text has letters that join, and so take another room than each by itself. On a path, its words are whole already. */
export function hasJoinedLetters({ text, path }: Pick<FabricText, "text" | "path">): boolean {
  if (text !== known.words) known = { words: text, areJoined: /(?=\p{L})\p{Script_Extensions=Arabic}/u.test(text) };
  return known.areJoined && !path && !measured.isOneByOne;
}

/** In files, some fonts move Arabic words closer to each other. On a canvas they do so only when asked to. */
export const renderingOf = (text: FabricText): CanvasTextRendering => (hasJoinedLetters(text) ? "optimizeLegibility" : "auto");

/** How a line reads: as the first letter between two breaks does. */
export const lineDirection = (text: Text, line: number): Direction => readingDirection(text, writtenOf(text, line));

/** How telephone numbers begin: +972 50, *1234, (050) 123, 050, 02 123, and 06 12 34 56 78. A calendar's days, hours and prices don't. */
const TELEPHONE = /^[^\p{L}\d+*(]*(?:[+*]\d[\d (-]{2}|\(\d+\)[ -]*\d|0\d\d|0\d[ -]+\d{3}|0[2-9](?: \d\d){4}$)\P{L}*$/u;

/** How a line's letters follow each other: a telephone number of its own reads from the left in every text, other numbers as the text does. */
export const letterOrder = (text: Text, line: number): Direction => (TELEPHONE.test(writtenOf(text, line)) ? "ltr" : lineDirection(text, line));

/** The paragraph that a line belongs to. */
export const writtenOf = (text: Text, line: number): string => (text._unwrappedTextLines[text._styleMap?.[line]?.line ?? line] ?? []).join("");

/** A line's stretches as they are seen, from left to right. A line in one look may stay whole: the browser orders its words. */
export function stretchesOf(text: Text, line: number, mayStayWhole = true): Stretch[] {
  const stretches = drawnOf(text, line, mayStayWhole);
  if (isJustified(text)) fillLine(text, line, stretches);
  return placed(inOrderOfSight(stretches));
}

/** The room that a line's letters take together. */
export const lineWidth = (text: Text, line: number): number => Math.max(0, sum(drawnOf(text, line)) - text._getWidthOfCharSpacing());

/** The same of words that have no line yet. */
export function wordWidth(text: Text, word: string[], line: number, column: number): number {
  const lookAt: LookAt = (at) => text.getCompleteStyleDeclaration(line, column + at);
  if (!hasWholeLines(text)) return sum(cut(text, word, lookAt));
  // Beside Arabic letters, some fonts draw "7:30" narrower than by itself.
  const letters = word.map((letter, at) => (at === word.length - 1 ? letter + ARABIC_MARK : letter));
  return text.styles[line] ? sum(cut(text, letters, lookAt)) : stretchOf(text, letters, 0, letters.length, lookAt(0), 1).width;
}

const ARABIC_MARK = "\u061c";

const hasWholeLines = (text: Text) => text.charSpacing === 0 && !isJustified(text);

const sum = (stretches: Stretch[]) => stretches.reduce((width, stretch) => width + stretch.width, 0);

type LookAt = (at: number) => ReturnType<Text["getCompleteStyleDeclaration"]>;

function drawnOf(text: Text, line: number, mayStayWhole = true): Stretch[] {
  const letters = text._textLines[line]!;
  const lookAt: LookAt = (at) => text.getCompleteStyleDeclaration(line, at);
  const base = letterOrder(text, line);
  const levels = levelsInParagraph(text, line, base);
  const isWhole = mayStayWhole && !levels && letters.length > 0 && hasWholeLines(text) && text.isEmptyStyles(line);
  if (isWhole) return [stretchOf(text, letters, 0, letters.length, lookAt(0), base === "rtl" ? 1 : 0)];
  return cut(text, letters, lookAt, levels ?? directionsOf(letters.join(""), base).levels);
}

/** Letters further away don't change how a line reads: a long text stays quick to write. */
const NEARBY = 200;

/** How a line of a broken paragraph reads, where that isn't as it would by itself: a year goes with the name on the line before, and a bracket closes what was opened there. */
function levelsInParagraph(text: Text, line: number, base: Direction): number[] | undefined {
  const place = text._styleMap?.[line];
  if (!place) return undefined;
  const [paragraph, letters] = [text._unwrappedTextLines[place.line] ?? [], text._textLines[line]!];
  const start = Math.min(NEARBY, place.offset);
  const around = paragraph.slice(place.offset - start, place.offset + letters.length + NEARBY);
  if (letters.length === paragraph.length || !readsBothWays(around.join(""))) return undefined;
  // Behind Arabic letters, numbers with a hyphen would be turned around, as telephone numbers are. At a line's start they stand as they are typed.
  const before = around.splice(0, start).map((letter) => (isArabicLetter(letter) ? "א".repeat(letter.length) : letter)).join("");
  const { levels } = directionsOf(before + around.join(""), base);
  const words = letters.join("");
  const alone = Array.from(directionsOf(words, base).levels);
  // Spaces at its end stay there.
  const end = words.trimEnd().length;
  const within = alone.map((level, at) => (at < end ? levels[before.length + at]! : level));
  return within.some((level, at) => level !== alone[at]) ? within : undefined;
}

/** Without levels, all reads from the right: that is enough for a width. */
function cut(text: Text, letters: string[], lookAt: LookAt, levels?: ArrayLike<number>): Stretch[] {
  const stretches: Stretch[] = [];
  let [start, unit] = [0, 0];
  letters.forEach((letter, at) => {
    const level = levels?.[unit] ?? 1;
    unit += letter.length;
    const end = at + 1;
    const goesOn = end < letters.length && (levels?.[unit] ?? 1) === level && !endsBefore(text, letters, lookAt, end);
    if (goesOn) return;
    stretches.push(stretchOf(text, letters, start, end, lookAt(start), level));
    start = end;
  });
  return stretches;
}

let measuring: CanvasRenderingContext2D | undefined;

function stretchOf(text: Text, line: string[], at: number, end: number, look: ReturnType<LookAt>, level: number): Stretch {
  const letters = line.slice(at, end);
  const shown = (isCut(line, at) ? JOINER : "") + letters.join("") + (isCut(line, end) ? JOINER : "");
  const direction = level % 2 ? "rtl" : "ltr";
  measuring ??= canvasOf(1, 1)[1];
  Object.assign(measuring, { direction, font: text._getFontDeclaration(look), textRendering: renderingOf(text) });
  // Room stands to the right of letters, whichever way they read.
  const room = areOneWord(line[at - 1], line[at]) ? 0 : text._getWidthOfCharSpacing();
  const width = measuring.measureText(shown).width + room;
  return { at, letters, shown, level, direction, left: 0, width, kernedWidth: width };
}

const isJustified = (text: Text) => text.textAlign.includes("justify");

/** Whether two letters belong to an Arabic word, whose letters join: no room is left between them. */
export const areOneWord = (before = "", letter = ""): boolean => isArabicLetter(before) && isArabicLetter(letter);

const isSpace = (letter: string) => letter.trim() === "";

/** Whether a letter looks other than the one before, or stands apart from it. */
function endsBefore(text: Text, letters: string[], lookAt: LookAt, at: number): boolean {
  const [before, letter] = [letters[at - 1]!, letters[at]!];
  if (text.charSpacing !== 0 && !areOneWord(before, letter)) return true;
  if (isJustified(text) && (isSpace(before) || isSpace(letter))) return true;
  return util.hasStyleChanged(lookAt(at - 1), lookAt(at), true);
}

/** Makes Arabic letters join what isn't there. */
const JOINER = "\u200d";

/** Arabic letters that the next one doesn't join, some because of an invisible sign after them. */
const LAST_IN_JOIN = /\u200c$|^[\u0621-\u0625\u0627\u0629\u062f-\u0632\u0648\u0671-\u0673\u0675-\u0677\u0688-\u0699\u06c0\u06c3-\u06cb\u06cd\u06cf\u06d2\u06d3\u06d5\u06ee\u06ef]/;

/** Whether letters that join would be drawn apart before this one. */
const isCut = (letters: string[], at: number) => areOneWord(letters[at - 1], letters[at]) && !LAST_IN_JOIN.test(letters[at - 1]!) && !letters[at]!.startsWith("\u0621");

/** The spaces of a justified line take what its words leave. */
function fillLine(text: Text, line: number, stretches: Stretch[]): void {
  const spaces = stretches.filter(({ shown }) => isSpace(shown));
  const room = text.__charBounds[line]!.reduce((sum, { kernedWidth }) => sum + kernedWidth, 0);
  const rest = room - sum(stretches);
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
