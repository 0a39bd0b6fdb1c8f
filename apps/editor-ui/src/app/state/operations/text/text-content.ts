import { type model, writeText } from "@wenucraft/canvas-engine";
import { isBeingTyped, isText, type TextObject } from "../../editing/texts";
import { inCase, type LetterCase } from "./letter-case";
import type { Editing } from "../../editing/editing";
import { keepCurve } from "./shaping/curves";

export const textContent = (editing: Editing) => ({
  setTextCase(mode: LetterCase): void {
    const changed = editing.eachTarget().filter(isText).filter(({ text }) => {
      const next = inCase(text, mode);
      // A letter that becomes two would shift the styles of all that follow it.
      return next !== text && next.length === text.length;
    });
    if (changed.length > 0) editing.change(changed, () => changed.forEach((text) => setWholeText(text, inCase(text.text, mode))));
  },

  /** At the caret of the text being typed, in place of what is selected there; else at the end of the selected text. */
  insertText(characters: string): void {
    const text = editing.active();
    if (!isText(text) || !characters) return;
    editing.change([text], () => {
      if (isBeingTyped(text)) {
        const start = text.selectionStart ?? text.text.length;
        text.insertChars(characters, undefined, start, Math.max(start, text.selectionEnd ?? start));
        text.selectionStart = text.selectionEnd = start + text.graphemeSplit(characters).length;
        tellKeyboard(text);
        editing.canvas()!.fire("text:changed", { target: text });
      } else {
        setWholeText(text, text.text + characters);
      }
    });
  },
});

export function setWholeText(object: TextObject, text: string): void {
  keepCurve(object, () => writeText(object, text));
  if (isBeingTyped(object)) tellKeyboard(object);
}

/** The next key goes through a field of the page, which would bring back the text that it last knew. */
function tellKeyboard(text: model.IText): void {
  const end = text.graphemeSplit(text.text).length;
  text.selectionStart = Math.min(text.selectionStart, end);
  text.selectionEnd = Math.min(text.selectionEnd, end);
  if (text.hiddenTextarea) text.hiddenTextarea.value = text.text;
  text._updateTextarea();
}
