import { leavesNoSpaces } from "@wenucraft/design-format";
import { IText, type TPointerEvent, type TPointerEventInfo } from "../model";
import type { Hook } from "../util/install-once";
import { wordsOf } from "../util/word-parts";
import { pointIn } from "./caret-line";

/** A double click chooses one word, also where no spaces part it from the others. */
export const ChosenWordHook: Hook = {
  hook() {
    const { doubleClickHandler } = IText.prototype;
    IText.prototype.doubleClickHandler = function (options: TPointerEventInfo) {
      const word = this.isEditing && leavesNoSpaces(this.text) && wordAt(this, options.e);
      if (!word) return doubleClickHandler.call(this, options);
      Object.assign(this, word);
      this._fireSelectionChanged();
      this._updateTextarea();
      this.renderCursorOrSelection();
    };
  },
};

function wordAt(text: IText, event: TPointerEvent) {
  const written = text._text.join("");
  const word = wordsOf(written).containing(text._text.slice(0, letterAt(text, event)).join("").length);
  return word && text.fromStringToGraphemeSelection(word.index, word.index + word.segment.length, written);
}

/** The letter that somebody points at: the caret would stand beside it. */
function letterAt(text: IText, event: TPointerEvent): number {
  const caret = text.getSelectionStartFromPointer(event);
  const { lineIndex, charIndex } = text.get2DCursorLocation(caret);
  const { left, leftOffset } = text._getCursorBoundaries(caret, true);
  const isBefore = charIndex === text._textLines[lineIndex]!.length || pointIn(text, event).x < left + leftOffset;
  return isBefore && charIndex > 0 ? caret - 1 : caret;
}
