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
  let end = 0;
  return Array.from(wordsOf(text._text.join("")), ({ segment: letters, isWordLike }) => ({
    letters,
    start: end,
    end: (end += text.graphemeSplit(letters).length),
    isWord: isWordLike === true,
  }));
}
