import { keepPlace, type model, rewriteText, tellKeyboard, tellLeader } from "@wenucraft/canvas-engine";
import { isBeingTyped, isText, type TextObject } from "../../editing/texts";
import { inCase, type LetterCase } from "./letter-case";
import type { Editing } from "../../editing/editing";

export const textContent = (editing: Editing) => ({
  setTextCase(mode: LetterCase): void {
    const changed = editing.eachTarget().filter(isText).filter(({ text }) => inCase(text, mode) !== text);
    if (changed.length > 0) editing.change(changed, () => changed.forEach((text) => setWholeText(text, inCase(text.text, mode))));
  },

  /** At the caret of the text being typed, in place of what is selected there; else at the end of the selected text. */
  insertText(characters: string): void {
    const text = editing.active();
    if (!isText(text) || !characters) return;
    editing.change([text], () => {
      if (isBeingTyped(text)) {
        const start = text.selectionStart ?? text.text.length;
        keepPlace(text, () => text.insertChars(characters, undefined, start, Math.max(start, text.selectionEnd ?? start)));
        text.selectionStart = text.selectionEnd = start + text.graphemeSplit(characters).length;
        tellKeyboard(text);
        editing.canvas()!.fire("text:changed", { target: text });
      } else {
        setWholeText(text, text.text + characters);
      }
    });
  },
});

export function setWholeText(object: TextObject, text: string, caret?: number): void {
  keepPlace(object, () => rewriteText(object as model.IText, text, caret));
  tellLeader(object as model.IText);
}
