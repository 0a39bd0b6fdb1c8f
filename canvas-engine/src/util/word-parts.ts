import { leavesNoSpaces } from "@wenucraft/design-format";

/** Signs that part words without a space, and emoji. */
const SIGNS = /[\u3000-\u303f\uff00-\uffef\u0f0b\u1361\u1362\u200b\p{Emoji_Presentation}]/u;

/** What a line may begin with: no closing sign, and none that repeats, lengthens or changes the letter before it, as small kana do. */
const BEGINNING = /^(?![\p{Lm}ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶㇰ-ㇿｧ-ｯ])[\p{L}\p{N}\p{Ps}\p{Pi}\p{Emoji_Presentation}]/u;
/** What no line ends with. */
const OPENING = /[\p{Ps}\p{Pi}\p{Sc}"'#@]$/u;

let segmenter: Intl.Segmenter | undefined;

/** The words of a text with their places, and the signs between them. */
export function wordsOf(text: string): Intl.Segments {
  segmenter ??= new Intl.Segmenter("en", { granularity: "word" });
  return segmenter.segment(text);
}

/** The parts of a sentence without spaces, between which a line may break. */
export function wordParts(letters: string[]): string[][] {
  const sentence = letters.join("");
  if (!mayBreakBeside(sentence)) return [letters];
  const starts = new Set(Array.from(wordsOf(sentence), ({ index }) => index));
  const parts: string[][] = [];
  let at = 0;
  letters.forEach((letter, index) => {
    if (index === 0 || (starts.has(at) && mayBreakBetween(letters[index - 1]!, letter))) parts.push([letter]);
    else parts.at(-1)!.push(letter);
    at += letter.length;
  });
  return parts;
}

export const mayBreakBeside = (text: string) => leavesNoSpaces(text) || SIGNS.test(text);

const mayBreakBetween = (before: string, after: string) =>
  BEGINNING.test(after) && !OPENING.test(before) && (mayBreakBeside(before) || mayBreakBeside(after));
