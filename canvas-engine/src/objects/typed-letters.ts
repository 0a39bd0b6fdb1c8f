import { getEnv, IText, type TextStyleDeclaration } from "../model";
import type { Hook } from "../util/install-once";
import { dress, lettersOf, replaceLetters } from "./letter-looks";
import { pinnedStyles } from "./letter-styles";

/** Letters keep their looks while others are typed, pasted or deleted: the object model forgets some where lines and letters move. */
export const TypedLettersHook: Hook = {
  hook() {
    const { copy, onDragStart, onInput } = IText.prototype;
    Object.assign(IText.prototype, {
      removeStyleFromTo(this: IText, start: number, end: number) {
        const letters = lettersOf(this);
        replaced.set(this._text, { letters, end });
        dress(this, replaceLetters(letters, start, end, []));
      },
      insertNewStyleBlock(this: IText, words: string[], start: number, styles?: TextStyleDeclaration[]) {
        const { letters, end } = replaced.get(this._text) ?? { letters: lettersOf(this), end: start };
        // The object model hands over the style of letters that are replaced, too.
        const areBrought = end === start || styles === getEnv().copyPasteData.copiedTextStyle;
        dress(this, replaceLetters(letters, start, end, words, areBrought ? styles : undefined));
      },

      onInput(this: IText & { hiddenTextarea: HTMLTextAreaElement }, event: Event) {
        const emptied = this.hiddenTextarea.value === "" ? lettersOf(this) : [];
        onInput.call(this, event);
        // The object model forgets every look with the last letter: who writes anew goes on in the one that was there.
        if (emptied.length > 1 && !pinnedStyles(this)) dress(this, replaceLetters(emptied, 0, emptied.length, []));
      },

      copy(this: IText) {
        copy.call(this);
        if (this.selectionStart !== this.selectionEnd) getEnv().copyPasteData.copiedTextStyle = selectedStyles(this);
      },
      onDragStart(this: IText, event: DragEvent) {
        const isDragged = onDragStart.call(this, event);
        if (isDragged) event.dataTransfer?.setData("application/fabric", JSON.stringify({ styles: selectedStyles(this) }));
        return isDragged;
      },
    });
  },
};

/** What letters were before some were taken out to be replaced: until the others are in, the text itself still has them. */
const replaced = new WeakMap<string[], { letters: ReturnType<typeof lettersOf>; end: number }>();

/** Letters take along only what they have of their own: in all else they are like the text that they come into. */
const selectedStyles = (text: IText) => text.getSelectionStyles(text.selectionStart, text.selectionEnd).map((style) => ({ ...style }));
