import { IText, type TPointerEvent, type TPointerEventInfo } from "../model";
import type { Hook } from "../util/install-once";
import { choose, otherEnd, type Selecting } from "./caret";
import { pointIn } from "./caret-line";
import { wordsIn } from "./text-words";

interface Range {
  start: number;
  end: number;
}

/** `pressed` stays chosen while the mouse is drawn on. */
type Editor = IText & Selecting & { hiddenTextarea: HTMLTextAreaElement; pressed?: Range; choosesWords?: boolean };

/** The mouse chooses letters, and from a double click on whole words, as in any text field. To the object model, "4.80" is two. */
export const ChoosingByMouseHook: Hook = {
  hook() {
    Object.assign(IText.prototype, {
      setCursorByClick(this: Editor, event: MouseEvent) {
        this.choosesWords = this.isEditing && event.detail === 2;
        const range = rangeAt(this, event);
        chooseTo(this, event.shiftKey && this.isEditing ? keptOf(this) : range, range);
        if (this.isEditing) this.renderCursorOrSelection();
      },
      updateSelectionOnMouseMove(this: Editor, event: TPointerEvent) {
        // Let go beside the page, it told nobody.
        if ("buttons" in event && event.buttons === 0) return this.canvas!.textEditingManager.unregister(this);
        if (!this.pressed || this.getActiveControl()) return;
        // The canvas may have taken it.
        this.hiddenTextarea.focus();
        chooseTo(this, this.pressed, rangeAt(this, event));
        this.renderCursorOrSelection();
      },
      /** The same double click may have opened the text: the mouse had chosen nothing yet. */
      doubleClickHandler(this: Editor, { e }: TPointerEventInfo) {
        if (!this.isEditing || this.choosesWords) return;
        const word = wordAt(this, e);
        chooseTo(this, word, word);
        this.renderCursorOrSelection();
      },
    });
  },
};

function chooseTo(text: Editor, pressed: Range, { start, end }: Range): void {
  text.pressed = pressed;
  if (start < pressed.start) choose(text, Math.max(pressed.end, end), start);
  else choose(text, pressed.start, Math.max(pressed.end, end));
  if (start >= pressed.start && end <= pressed.end) text._selectionDirection = null;
}

/** What Shift adds to: a word or a line that was chosen at once stays whole. */
function keptOf(text: Editor): Range {
  if (text._selectionDirection === null) return { start: text.selectionStart, end: text.selectionEnd };
  return { start: otherEnd(text), end: otherEnd(text) };
}

function rangeAt(text: Editor, event: TPointerEvent): Range {
  if (text.choosesWords) return wordAt(text, event);
  const place = text.getSelectionStartFromPointer(event);
  return { start: place, end: place };
}

/** The word that somebody points at, or where that is a space, the one beside it. Behind a line there is none: who clicks there goes on writing. */
function wordAt(text: IText, event: TPointerEvent): Range {
  const caret = text.getSelectionStartFromPointer(event);
  const { lineIndex, charIndex } = text.get2DCursorLocation(caret);
  const { x } = pointIn(text, event);
  const isRightOf = (place: number) => {
    const { left, leftOffset } = text._getCursorBoundaries(place, true);
    return x > left + leftOffset;
  };
  const isBeforeCaret = charIndex > 0 && isRightOf(caret - 1) !== isRightOf(caret);
  const isBehindLine = !isBeforeCaret && charIndex === text._textLines[lineIndex]!.length;
  const isSpace = text._text[isBeforeCaret ? caret - 1 : caret] === " ";
  const letter = isBeforeCaret === isSpace ? caret : caret - 1;
  const word = isBehindLine ? undefined : wordsIn(text).find(({ end }) => end > letter);
  return word && word.letters !== "\n" ? word : { start: caret, end: caret };
}
