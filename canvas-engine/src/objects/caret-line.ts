import { IText, type Point, type TPointerEvent, util } from "../model";
import type { Hook } from "../util/install-once";
import { withProps } from "../util/with-props";
import { caretIndex } from "./caret";

/** What the object model keeps to itself, and the line that it doesn't know. */
type Text = IText & {
  _renderSelection(ctx: CanvasRenderingContext2D, selection: { selectionStart: number; selectionEnd: number }, boundaries: object): void;
  caretLine?: number;
};

/** Where no space ends a line, its end and the next one's start are one place in the text: the caret stays on the line where it was put. */
export const CaretLineHook: Hook = {
  hook() {
    const texts = IText.prototype as Text;
    const { get2DCursorLocation, getSelectionStartFromPointer, _getIndexOnLine, onKeyDown, onInput, _renderSelection } = texts;
    Object.assign(texts, {
      get2DCursorLocation(this: Text, index = this.selectionStart, skipWrapping?: boolean) {
        const place = get2DCursorLocation.call(this, index, skipWrapping);
        const { lineIndex, charIndex } = place;
        const next = lineIndex + 1;
        const isOnNext = !skipWrapping && next === this.caretLine && charIndex === this._textLines[lineIndex]!.length && this.missingNewlineOffset(lineIndex) === 0;
        return isOnNext ? { lineIndex: next, charIndex: 0 } : place;
      },
      getSelectionStartFromPointer(this: Text, event: TPointerEvent) {
        this.caretLine = lineAt(this, event);
        return getSelectionStartFromPointer.call(this, event);
      },
      /** The arrows up and down ask for it. */
      _getIndexOnLine(this: Text, line: number, x: number) {
        this.caretLine = line;
        return _getIndexOnLine.call(this, line, x);
      },
      onKeyDown(this: Text, event: KeyboardEvent) {
        this.caretLine = this.get2DCursorLocation(caretIndex(this)).lineIndex;
        onKeyDown.call(this, event);
      },
      onInput(this: Text & { hiddenTextarea: HTMLTextAreaElement }, event: InputEvent) {
        // What was typed may have found room on the line before.
        if (!event.inputType?.startsWith("delete")) this.caretLine = undefined;
        onInput.call(this, event);
      },
      /** Whichever line the caret is on, a selection begins beside its first letter. */
      _renderSelection(this: Text, ctx: CanvasRenderingContext2D, selection: { selectionStart: number; selectionEnd: number }) {
        const { lineIndex: caretLine } = this.get2DCursorLocation(selection.selectionStart + 1);
        withProps(this, { caretLine }, () => _renderSelection.call(this, ctx, selection, this._getCursorBoundaries(selection.selectionStart, true)));
      },
    });
  },
};

export function lineAt(text: IText, event: TPointerEvent): number {
  const { y } = pointIn(text, event);
  let line = 0;
  let bottom = text.getHeightOfLine(0) - text.height / 2;
  while (bottom <= y && line < text._textLines.length - 1) bottom += text.getHeightOfLine(++line);
  return line;
}

/** Where somebody points, from the text's middle. */
export const pointIn = (text: IText, event: TPointerEvent): Point =>
  text.canvas!.getScenePoint(event).transform(util.invertTransform(text.calcTransformMatrix()));
