import { IText } from "../model";
import type { Hook } from "../util/install-once";
import { caretIndex, type Selecting } from "./caret";

const TAB = 9;
const HOME = 36;
const END = 35;

/** A tab character would be as narrow as one space. */
const GAP = "    ";

/**
 * Home and End lead to the ends of the line as it is shown, whatever is selected; with Ctrl to those of the whole text.
 * Tab leaves a gap: the object model would end the typing, and the next Backspace delete the text.
 */
export const TypingKeysHook: Hook = {
  hook() {
    const { moveCursorUp } = IText.prototype;
    Object.assign(IText.prototype, {
      goHome(this: IText, event: KeyboardEvent) {
        goTo(this, event, event.ctrlKey ? 0 : lineAt(this).start);
      },
      goToEnd(this: IText, event: KeyboardEvent) {
        goTo(this, event, event.ctrlKey ? this._text.length : lineAt(this).end);
      },
      leaveGap(this: IText & { hiddenTextarea: HTMLTextAreaElement }, { shiftKey, ctrlKey, altKey, isComposing }: KeyboardEvent) {
        if (shiftKey || ctrlKey || altKey || isComposing) return;
        // The browser announces what is typed, but not what a script writes: undo steps begin there.
        this.hiddenTextarea.dispatchEvent(new InputEvent("beforeinput", { inputType: "insertText" }));
        document.execCommand("insertText", false, GAP);
      },
      moveCursorUp(this: IText, event: KeyboardEvent) {
        // The object model would move the caret and leave the text selected for the next key, which replaced it.
        if (this.selectionStart === 0 && !event.shiftKey) goTo(this, event, 0);
        else moveCursorUp.call(this, event);
      },
    });
    const { ownDefaults } = IText;
    const keys = { [TAB]: "leaveGap", [HOME]: "goHome", [END]: "goToEnd" } as object;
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
