import { IText } from "../model";
import type { Hook } from "../util/install-once";

/** The caret blinks where the next letter goes. Where letters are chosen there is none, and the mark on them stays. */
export const BlinkingCaretHook: Hook = {
  hook() {
    const { initDelayedCursor, updateFromTextArea } = IText.prototype;
    Object.assign(IText.prototype, {
      initDelayedCursor(this: IText, atOnce?: boolean) {
        if (this.selectionStart === this.selectionEnd) initDelayedCursor.call(this, atOnce);
      },
      updateFromTextArea(this: IText) {
        updateFromTextArea.call(this);
        // What was chosen is replaced only now.
        this.initDelayedCursor();
      },
    });
  },
};
