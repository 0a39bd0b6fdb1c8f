import { IText, type TPointerEvent } from "../../model";
import type { Hook } from "../../util/install-once";
import { lineAt, pointIn } from "../caret-line";
import { goToward } from "./arrow-keys";
import { caretAt, columnAt, type Letter, lettersOf, type Pointed } from "./caret-places";
import { hasOwnOrder, stretchesOf, type Text } from "./stretches";

/** What the object model keeps to itself. */
type Editor = IText & Text & Pointed & {
  __getCursorBoundariesOffsets(index: number): { left: number; top: number };
  _renderSelection(ctx: CanvasRenderingContext2D, selection: { selectionStart: number; selectionEnd: number }, boundaries: object): void;
  _getWidthBeforeCursor(line: number, column: number): number;
  _getIndexOnLine(line: number, x: number): number;
};

/** Caret and selection follow the letters of Hebrew and Arabic texts as they are seen, and arrow keys lead through them as in any text field. */
export const EditInOrderHook: Hook = {
  hook() {
    const texts = IText.prototype as Editor;
    const { __getCursorBoundariesOffsets, _renderSelection, getSelectionStartFromPointer, moveCursorLeft, moveCursorRight, _getWidthBeforeCursor, _getIndexOnLine } = texts;
    const arrow = (way: "left" | "right") => function (this: Editor, event: KeyboardEvent) {
      if (hasOwnOrder(this)) goToward(this, event, way);
      else (way === "left" ? moveCursorLeft : moveCursorRight).call(this, event);
    };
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
        const place = getSelectionStartFromPointer.call(this, event);
        // Where the text is flipped, the object model has mirrored the place once too often.
        const index = this.flipX ? this._textLines[lineAt(this, event)]!.length - place : place;
        if (!hasOwnOrder(this)) return index;
        const { lineIndex, charIndex } = this.get2DCursorLocation(index);
        const x = pointIn(this, event).x + this.width / 2;
        const column = columnAt(this, lineIndex, x);
        const last = lettersOf(this, lineIndex)[column - 1];
        this.isBesideLast = column === this._textLines[lineIndex]!.length && last && last.left < x && x < last.right;
        return index - charIndex + column;
      },
      moveCursorLeft: arrow("left"),
      moveCursorRight: arrow("right"),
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

type Block = Pick<Letter, "left" | "right">;

/** Where some of a line's letters stand. Of a whole line, none has to be found. */
function blocksOf(text: Editor, line: number, from: number, to: number): Block[] {
  if (to - from < text._textLines[line]!.length) return together(lettersOf(text, line).slice(from, to));
  const start = text._getLineLeftOffset(line);
  return together(stretchesOf(text, line).map(({ left, width }) => ({ left: start + left, right: start + left + width })));
}

/** Letters beside each other as one: a seam would show between them. */
function together(letters: Block[]): Block[] {
  const blocks: Block[] = [];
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
    const [from, to] = [line === start!.lineIndex ? start!.charIndex : 0, line === end!.lineIndex ? end!.charIndex : text._textLines[line]!.length];
    // An empty line shows a little of itself.
    if (from === to) fillRect.call(ctx, x, y, width, height);
    for (const { left, right } of blocksOf(text, line, from, to)) fillRect.call(ctx, left - text.width / 2, y, right - left, height);
    line += 1;
  };
  try {
    draw();
  } finally {
    ctx.fillRect = fillRect;
  }
}
