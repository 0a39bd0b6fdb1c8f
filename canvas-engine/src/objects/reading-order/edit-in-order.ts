import { IText, type TPointerEvent, util } from "../../model";
import type { Hook } from "../../util/install-once";
import { hasOwnOrder, lineDirection, stretchesOf, type Text } from "./stretches";

/** What the object model keeps to itself. */
type Editor = IText & Text & {
  __getCursorBoundariesOffsets(index: number): { left: number; top: number };
  _renderSelection(ctx: CanvasRenderingContext2D, selection: { selectionStart: number; selectionEnd: number }, boundaries: object): void;
  _getWidthBeforeCursor(line: number, column: number): number;
  _getIndexOnLine(line: number, x: number): number;
};

/** A letter's place, from the line's left end. */
interface Letter {
  left: number;
  right: number;
  isFromRight: boolean;
}

/** Caret, selection and arrow keys follow the letters of Hebrew and Arabic texts as they are seen. */
export const EditInOrderHook: Hook = {
  hook() {
    const texts = IText.prototype as Editor;
    const { __getCursorBoundariesOffsets, _renderSelection, getSelectionStartFromPointer, moveCursorLeft, moveCursorRight, _getWidthBeforeCursor, _getIndexOnLine } = texts;
    const isFromRight = (text: Editor) => hasOwnOrder(text) && beginsRight(text, text.get2DCursorLocation(text.selectionStart).lineIndex);
    Object.assign(texts, {
      __getCursorBoundariesOffsets(this: Editor, index) {
        const place = __getCursorBoundariesOffsets.call(this, index);
        if (!hasOwnOrder(this)) return place;
        const { lineIndex, charIndex } = this.get2DCursorLocation(index);
        return { ...place, left: caretAt(this, lineIndex, charIndex) };
      },
      _renderSelection(this: Editor, ctx, selection, boundaries) {
        const draw = () => _renderSelection.call(this, ctx, selection, boundaries);
        if (hasOwnOrder(this)) drawSelection(this, ctx, selection, draw);
        else draw();
      },
      getSelectionStartFromPointer(this: Editor, event: TPointerEvent) {
        const index = getSelectionStartFromPointer.call(this, event);
        if (!hasOwnOrder(this)) return index;
        const { lineIndex, charIndex } = this.get2DCursorLocation(index);
        const { x } = this.canvas!.getScenePoint(event).transform(util.invertTransform(this.calcTransformMatrix()));
        return index - charIndex + columnAt(this, lineIndex, x + this.width / 2);
      },
      moveCursorLeft(this: Editor, event) {
        (isFromRight(this) ? moveCursorRight : moveCursorLeft).call(this, event);
      },
      moveCursorRight(this: Editor, event) {
        (isFromRight(this) ? moveCursorLeft : moveCursorRight).call(this, event);
      },
      _getWidthBeforeCursor(this: Editor, line, column) {
        return hasOwnOrder(this) ? caretAt(this, line, column) : _getWidthBeforeCursor.call(this, line, column);
      },
      _getIndexOnLine(this: Editor, line, x) {
        // The object model means the letter before the caret.
        return hasOwnOrder(this) ? columnAt(this, line, x) - 1 : _getIndexOnLine.call(this, line, x);
      },
    } satisfies Partial<Editor>);
  },
};

/** The letters of a line, in the order in which they are written. */
function lettersOf(text: Text, line: number): Letter[] {
  const letters: Letter[] = [];
  const start = text._getLineLeftOffset(line);
  for (const { at, letters: own, direction, left, width } of stretchesOf(text, line, false)) {
    const isFromRight = direction === "rtl";
    const widths = own.map((_, index) => text.__charBounds[line]![at + index]!.kernedWidth);
    // Joined letters are narrower than the object model takes them for.
    const share = width / (widths.reduce((sum, one) => sum + one, 0) || 1);
    let along = 0;
    widths.forEach((one, index) => {
      const [near, far] = [along * share, (along + one) * share];
      letters[at + index] = { left: start + left + (isFromRight ? width - far : near), right: start + left + (isFromRight ? width - near : far), isFromRight };
      along += one;
    });
  }
  return letters;
}

/** Where a line begins. One that holds nothing but numbers reads as these do. */
function beginsRight(text: Text, line: number, letters = lettersOf(text, line)): boolean {
  return lineDirection(text, line) === "rtl" && (letters.length === 0 || letters.some(({ isFromRight }) => isFromRight));
}

/** From the text's left side: after the letter that was typed last, or where the line begins. */
function caretAt(text: Text, line: number, column: number): number {
  const letters = lettersOf(text, line);
  const before = letters[column - 1];
  if (before) return before.isFromRight ? before.left : before.right;
  if (letters.length === 0) return text._getLineLeftOffset(line);
  return beginsRight(text, line, letters) ? rightEnd(letters) : leftEnd(letters);
}

const leftEnd = (letters: Letter[]) => Math.min(...letters.map(({ left }) => left));
const rightEnd = (letters: Letter[]) => Math.max(...letters.map(({ right }) => right));

/** The caret's place in a line for somebody who points there. */
function columnAt(text: Text, line: number, x: number): number {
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

/** Letters beside each other as one: a seam would show between them. */
function together(letters: Letter[]): Pick<Letter, "left" | "right">[] {
  const blocks: Pick<Letter, "left" | "right">[] = [];
  for (const { left, right } of letters.toSorted((a, b) => a.left - b.left)) {
    const last = blocks.at(-1);
    if (last && left - last.right < 0.01) last.right = right;
    else blocks.push({ left, right });
  }
  return blocks;
}

/** Each line's part as often as its letters stand apart. */
function drawSelection(text: Editor, ctx: CanvasRenderingContext2D, selection: { selectionStart: number; selectionEnd: number }, draw: () => void): void {
  const [start, end] = [selection.selectionStart, selection.selectionEnd].map((index) => text.get2DCursorLocation(index));
  let line = start!.lineIndex;
  const { fillRect } = ctx;
  ctx.fillRect = (x, y, width, height) => {
    const letters = lettersOf(text, line).slice(line === start!.lineIndex ? start!.charIndex : 0, line === end!.lineIndex ? end!.charIndex : undefined);
    // An empty line shows a little of itself.
    if (letters.length === 0) fillRect.call(ctx, x, y, width, height);
    for (const { left, right } of together(letters)) fillRect.call(ctx, left - text.width / 2, y, right - left, height);
    line += 1;
  };
  try {
    draw();
  } finally {
    ctx.fillRect = fillRect;
  }
}
