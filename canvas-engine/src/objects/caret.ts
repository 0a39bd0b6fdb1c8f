import { type IText, Point } from "../model";
import { wordParts } from "../util/word-parts";
import { caretAt, lettersOf, type Pointed } from "./reading-order/caret-places";
import type { Text } from "./reading-order/stretches";

/** What the object model keeps to itself: which end of a selection was moved last, if it wasn't chosen at once. */
export interface Selecting {
  _selectionDirection: "left" | "right" | null;
}

/** Where the next key begins, also while letters are selected. */
export const caretIndex = (text: IText): number =>
  (text as unknown as Selecting)._selectionDirection === "left" ? text.selectionStart : text.selectionEnd;

/** The end of a selection that stays while the keys move the one that was moved last. */
export const otherEnd = (text: IText): number =>
  (text as unknown as Selecting)._selectionDirection === "left" ? text.selectionEnd : text.selectionStart;

/** Chooses the letters between two places. The keys go on from the second. */
export function choose(text: IText, from: number, to: number): void {
  const isNew = Math.min(from, to) !== text.selectionStart || Math.max(from, to) !== text.selectionEnd;
  (text as unknown as Selecting)._selectionDirection = from === to ? null : to < from ? "left" : "right";
  text.selectionStart = Math.min(from, to);
  text.selectionEnd = Math.max(from, to);
  if (!text.isEditing) return;
  text.abortCursorAnimation();
  text.initDelayedCursor();
  if (isNew) text._fireSelectionChanged();
  text._updateTextarea();
}

/** Puts the caret there, or with Shift the end of the selection that was moved last. */
export function goTo(text: IText & Pointed, { shiftKey }: KeyboardEvent, place: number): void {
  text.isBesideLast = false;
  choose(text, shiftKey ? otherEnd(text) : place, place);
}

/** The upper and the lower end of the caret, on the text's canvas, and of one that stands before the word that is being typed. */
export function caretEnds(text: IText): { caret: Point[]; wordStart: Point[] } {
  const index = caretIndex(text);
  const { left, top, height } = text.getCursorRenderingData(index, text._getCursorBoundaries(index, true));
  const { lineIndex, charIndex } = text.get2DCursorLocation(index);
  const before = text._textLines[lineIndex]!.slice(0, charIndex);
  const word = wordParts(before.slice(before.findLastIndex((letter) => /\s/.test(letter)) + 1)).at(-1)!;
  const letters = lettersOf(text as unknown as Text, lineIndex);
  const [toWord, toCaret] = [charIndex - word.length, charIndex].map((column) => caretAt(text as unknown as Text, lineIndex, column, letters));
  const endsAt = (x: number) => [top, top + height].map((y) => new Point(x, y).transform(text.calcTransformMatrix()).transform(text.getViewportTransform()));
  return { caret: endsAt(left), wordStart: endsAt(left + toWord! - toCaret!) };
}
