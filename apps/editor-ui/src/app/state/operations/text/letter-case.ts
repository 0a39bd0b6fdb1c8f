export type LetterCase = "upper" | "lower" | "title";

const WORD_START = /(?<=^|[\s\-—("“‘]|(?<!\p{L})['’])\p{L}/gu;
/** "o'neil" has a second capital, "don't" has none, nor has a Ukrainian word such as "комп'ютер". */
const NAME_AFTER_APOSTROPHE = /(?<=\p{L}['’])(?![еёєіїюя])\p{L}(?=\p{L}{2})/gu;

export function inCase(text: string, mode: LetterCase): string {
  if (mode === "upper") return text.toUpperCase();
  const small = text.toLowerCase();
  if (mode === "lower") return small;
  // "ﬁ" becomes two letters, of which one is a capital here.
  const capital = (letter: string) => letter.toUpperCase().replace(/(?<=.).+/u, (others) => others.toLowerCase());
  return small.replace(WORD_START, capital).replace(NAME_AFTER_APOSTROPHE, capital);
}
