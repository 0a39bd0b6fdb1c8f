import { type FabricText, IText } from "../model";
import { changedLetters, placesInOtherCase } from "./changed-letters";
import { dress, type Letter, lettersOf, replaceLetters } from "./letter-looks";
import { pinnedStyles, splitLetters } from "./letter-styles";
import { writeText } from "./write-text";

/** Changes what a text says as if somebody had typed what is different: the other letters keep their looks. `caret` is where that was, if it is known. */
export function rewriteText(text: FabricText, words: string, caret = words.length): void {
  const before = lettersOf(text);
  const was = before.map(({ letter }) => letter);
  const now = splitLetters(text, words);
  const { start, end, others } = changedLetters(was, now, splitLetters(text, words.slice(caret)).length);
  const places = placesInOtherCase(was, now);
  if (!pinnedStyles(text)) {
    const letters = places ? inOtherCase(before, places) : replaceLetters(before, start, end, others);
    dress(text, now.map((letter, index) => ({ letter, look: letters[index]!.look })));
  }
  writeText(text, words);
  const moved = (place: number) => (place >= end ? place + others.length - (end - start) : Math.min(place, start));
  if (text instanceof IText && text.isEditing) keepSelection(text, start, (place) => places?.[place] ?? moved(place));
}

/** Where a letter becomes two, both look like it. */
const inOtherCase = (before: Letter[], places: number[]): Letter[] =>
  before.flatMap((letter, index) => Array<Letter>(places[index + 1]! - places[index]!).fill(letter));

/** Whoever types goes on where they were. */
function keepSelection(text: IText, firstChange: number, moved: (place: number) => number): void {
  const { selectionStart, selectionEnd } = text;
  text.selectionStart = moved(selectionStart);
  text.selectionEnd = Math.max(text.selectionStart, selectionEnd > firstChange ? moved(selectionEnd) : selectionEnd);
  tellKeyboard(text);
}

/** The next key goes through a field of the page, which would bring back the text that it last knew. A letter that is still being composed there stays. */
export function tellKeyboard(text: IText): void {
  const { inCompositionMode: isComposed } = text as unknown as { inCompositionMode: boolean };
  if (text.hiddenTextarea && !isComposed) text.hiddenTextarea.value = text.text;
  text._updateTextarea();
}
