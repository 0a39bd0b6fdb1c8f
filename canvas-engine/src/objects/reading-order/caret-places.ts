import { isArabicLetter } from "../../util/reading-order";
import { joinedReaches } from "./joined-letters";
import { lineDirection, type Stretch, stretchesOf, type Text } from "./stretches";

/** A letter's place, from the line's left end. */
export interface Letter {
  left: number;
  right: number;
  isFromRight: boolean;
}

/** The letters of a line, in the order in which they are written. */
export function lettersOf(text: Text, line: number): Letter[] {
  const letters: Letter[] = [];
  const start = text._getLineLeftOffset(line);
  for (const stretch of stretchesOf(text, line, false)) {
    const { at, direction, left, width } = stretch;
    const isFromRight = direction === "rtl";
    let near = 0;
    for (const [index, far] of reachesOf(text, line, stretch).entries()) {
      letters[at + index] = { left: start + left + (isFromRight ? width - far : near), right: start + left + (isFromRight ? width - near : far), isFromRight };
      near = far;
    }
  }
  return letters;
}

/** How far each letter of a stretch reaches, from where its first begins. */
function reachesOf(text: Text, line: number, stretch: Stretch): number[] {
  const { at, letters, width } = stretch;
  if (letters.some(isArabicLetter)) {
    const reaches = joinedReaches(stretch, text._getFontDeclaration(text.getCompleteStyleDeclaration(line, at)));
    // Room beside a word is its first letter's.
    return reaches.map((reach) => reach + width - reaches.at(-1)!);
  }
  const widths = letters.map((_, index) => text.__charBounds[line]![at + index]!.kernedWidth);
  const share = width / (widths.reduce((sum, one) => sum + one, 0) || 1);
  let along = 0;
  return widths.map((one) => (along += one * share));
}

/** Where a line begins. One whose letters all read the same way, such as a number, reads as they do. */
export function beginsRight(text: Text, line: number, letters: Pick<Letter, "isFromRight">[]): boolean {
  const areFromRight = new Set(letters.map(({ isFromRight }) => isFromRight));
  return areFromRight.size === 1 ? areFromRight.has(true) : lineDirection(text, line) === "rtl";
}

/** Who points at a line's last letter has the caret beside it until a key leads elsewhere. */
export interface Pointed {
  isBesideLast?: boolean;
}

/** From the text's left side: after the letter that was typed last. Where the line begins and ends, at its edges. */
export function caretAt(text: Text & Pointed, line: number, column: number, letters = lettersOf(text, line)): number {
  if (letters.length === 0) return text._getLineLeftOffset(line);
  const before = letters[column - 1];
  if (before && (column < letters.length || text.isBesideLast)) return before.isFromRight ? before.left : before.right;
  return beginsRight(text, line, letters) === (column === 0) ? rightEnd(letters) : leftEnd(letters);
}

const leftEnd = (letters: Letter[]) => Math.min(...letters.map(({ left }) => left));
const rightEnd = (letters: Letter[]) => Math.max(...letters.map(({ right }) => right));

/** The caret's place in a line for somebody who points there. */
export function columnAt(text: Text, line: number, x: number): number {
  const letters = lettersOf(text, line);
  const [atLeft, atRight] = beginsRight(text, line, letters) ? [letters.length, 0] : [0, letters.length];
  if (x <= leftEnd(letters)) return atLeft;
  if (x >= rightEnd(letters)) return atRight;
  const distance = ({ left, right }: Letter) => Math.max(left - x, x - right, 0);
  const column = letters.reduce((nearest, letter, index) => (distance(letter) < distance(letters[nearest]!) ? index : nearest), 0);
  const { left, right, isFromRight } = letters[column]!;
  const isInLeftHalf = x < (left + right) / 2;
  return isInLeftHalf === isFromRight ? column + 1 : column;
}
