import { IText } from "../model";
import type { Hook } from "../util/install-once";
import { caretIndex, choose, goTo } from "./caret";
import { GAP } from "./pasted-text";
import { wordsIn } from "./text-words";

const TAB = 9;
const HOME = 36;
const END = 35;

/**
 * The keys lead where they do in any text field, always from the end of a selection that was moved last.
 * Home and End lead to the ends of the line as it is shown; with Ctrl to those of the whole text.
 * Tab leaves a gap: the object model would end the typing, and the next Backspace delete the text.
 */
export const TypingKeysHook: Hook = {
  hook() {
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
      _moveCursorLeftOrRight(this: IText, way: "Left" | "Right", event: KeyboardEvent) {
        goTo(this, event, placeBeside(this, event, way));
      },
      _moveCursorUpOrDown(this: IText, way: "Up" | "Down", event: KeyboardEvent) {
        goTo(this, event, caretIndex(this) + this[`get${way}CursorOffset`](event, true));
      },
      _getSelectionForOffset(this: IText) {
        return caretIndex(this);
      },
      selectAll(this: IText) {
        choose(this, 0, this._text.length);
        return this;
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

/** One letter on, or with Ctrl a word; without Shift first out of what is selected. */
export function placeBeside(text: IText, { ctrlKey, altKey, metaKey, shiftKey }: KeyboardEvent, way: "Left" | "Right"): number {
  const { selectionStart, selectionEnd, _text: letters } = text;
  const isLeft = way === "Left";
  const place = caretIndex(text);
  if (metaKey) return isLeft ? lineAt(text).start : lineAt(text).end;
  if (ctrlKey || altKey) {
    const stops = stopsIn(text);
    return isLeft ? (stops.findLast(({ start }) => start < place)?.start ?? 0) : (stops.find(({ end }) => end > place)?.end ?? letters.length);
  }
  if (selectionStart < selectionEnd && !shiftKey) return isLeft ? selectionStart : selectionEnd;
  return isLeft ? Math.max(place - 1, 0) : Math.min(place + 1, letters.length);
}

/** Words, breaks and rows of signs. Spaces are passed over. */
function stopsIn(text: IText) {
  const stops: { start: number; end: number; isSign: boolean }[] = [];
  for (const { letters, start, end, isWord } of wordsIn(text)) {
    if (/^[^\S\n]+$/.test(letters)) continue;
    const isSign = !isWord && letters !== "\n";
    const last = stops.at(-1);
    if (isSign && last?.isSign && last.end === start) last.end = end;
    else stops.push({ start, end, isSign });
  }
  return stops;
}
