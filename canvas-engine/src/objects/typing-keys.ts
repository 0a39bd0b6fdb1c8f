import { IText } from "../model";
import type { Hook } from "../util/install-once";
import { caretIndex, type Selecting } from "./caret";

const HOME = 36;
const END = 35;

/** Home and End lead to the ends of the line as it is shown, whatever is selected; with Ctrl to those of the whole text. */
export const HomeAndEndHook: Hook = {
  hook() {
    const { moveCursorUp } = IText.prototype;
    Object.assign(IText.prototype, {
      goHome(this: IText, event: KeyboardEvent) {
        goTo(this, event, event.ctrlKey ? 0 : lineAt(this).start);
      },
      goToEnd(this: IText, event: KeyboardEvent) {
        goTo(this, event, event.ctrlKey ? this._text.length : lineAt(this).end);
      },
      moveCursorUp(this: IText, event: KeyboardEvent) {
        // The object model would move the caret and leave the text selected for the next key, which replaced it.
        if (this.selectionStart === 0 && !event.shiftKey) goTo(this, event, 0);
        else moveCursorUp.call(this, event);
      },
    });
    const { ownDefaults } = IText;
    const keys = { [HOME]: "goHome", [END]: "goToEnd" } as object;
    ownDefaults.keysMap = { ...ownDefaults.keysMap, ...keys };
  },
};

function lineAt(text: IText): { start: number; end: number } {
  const place = caretIndex(text);
  const { lineIndex, charIndex } = text.get2DCursorLocation(place);
  const start = place - charIndex;
  return { start, end: start + text._textLines[lineIndex]!.length };
}

/** Puts the caret there, or with Shift the end of the selection. */
export function goTo(text: IText, { shiftKey }: KeyboardEvent, place: number): void {
  const { selectionStart, selectionEnd } = text;
  if (shiftKey) {
    // A selection made with the mouse has no direction yet.
    const selecting = text as unknown as Selecting;
    selecting._selectionDirection ??= "right";
    text.setSelectionStartEndWithShift(selectionStart, selectionEnd, place);
  } else {
    text.selectionStart = text.selectionEnd = place;
  }
  text.abortCursorAnimation();
  text.initDelayedCursor();
  text._fireSelectionChanged();
  text._updateTextarea();
}
