import type { IText } from "../model";
import { wordsOf } from "../util/word-parts";

interface Word {
  letters: string;
  start: number;
  end: number;
  /** Not spaces, breaks or signs. */
  isWord: boolean;
}

/** The words of a text, and what stands between them. */
export function wordsIn(text: IText): Word[] {
  let [end, length] = [0, 0];
  return Array.from(wordsOf(text._text.join("")), ({ segment: letters, index, isWordLike }) => {
    const start = end;
    while (length < index + letters.length) length += text._text[end++]!.length;
    return { letters, start, end, isWord: isWordLike === true };
  });
}
