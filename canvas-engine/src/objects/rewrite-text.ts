import { type FabricText, IText } from "../model";
import { dress, lettersOf, replaceLetters } from "./letter-looks";
import { pinnedStyles, splitLetters } from "./letter-styles";
import { writeText } from "./write-text";

/** Changes what a text says as if somebody had typed what is different: the other letters keep their looks. `caret` is where that was, if it is known. */
export function rewriteText(text: FabricText, words: string, caret = words.length): void {
  const before = lettersOf(text);
  const after = splitLetters(text, words);
  const { start, end, others } = difference(before.map(({ letter }) => letter), after, splitLetters(text, words.slice(caret)).length);
  if (!pinnedStyles(text)) dress(text, replaceLetters(before, start, end, others));
  writeText(text, words);
  if (text instanceof IText && text.isEditing) keepSelection(text, start, end, others.length);
}

/** Which letters were replaced, and by which others. The last ones are known to be the same. */
function difference(before: string[], after: string[], same: number): { start: number; end: number; others: string[] } {
  const isSame = (a = "", b = "") => a.toUpperCase() === b.toUpperCase();
  const most = Math.min(before.length, after.length);
  let last = 0;
  let start = 0;
  const countLast = (limit: number) => {
    while (last < limit && isSame(before.at(-last - 1), after.at(-last - 1))) last += 1;
  };
  countLast(Math.min(same, most));
  while (start < most - last && isSame(before[start], after[start])) start += 1;
  countLast(most - start);
  return { start, end: before.length - last, others: after.slice(start, after.length - last) };
}

/** Whoever types goes on where they were. */
function keepSelection(text: IText, start: number, end: number, count: number): void {
  const { selectionStart, selectionEnd } = text;
  const moved = (place: number) => (place >= end ? place + count - (end - start) : Math.min(place, start));
  text.selectionStart = moved(selectionStart);
  text.selectionEnd = Math.max(text.selectionStart, selectionEnd > start ? moved(selectionEnd) : selectionEnd);
  tellKeyboard(text);
}

/** The next key goes through a field of the page, which would bring back the text that it last knew. A letter that is still being composed there stays. */
export function tellKeyboard(text: IText): void {
  const { inCompositionMode: isComposed } = text as unknown as { inCompositionMode: boolean };
  if (text.hiddenTextarea && !isComposed) text.hiddenTextarea.value = text.text;
  text._updateTextarea();
}
