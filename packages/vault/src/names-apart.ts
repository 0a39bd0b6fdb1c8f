import { leavesNoSpaces } from "@wenucraft/design-format";

/** A space without a width parts words for the index. What people read and seek goes without. */
export const SEAM = "\u200b";

/** In the midst of a Chinese sentence, what is written in Latin letters and digits is a word of its own: a name, a year, "A4". */
export const withNamesApart = (text: string): string =>
  text.replaceAll(SEAM, "").replace(/[\p{Script=Latin}\p{Nd}]+/gu, (word, at: number, whole: string) =>
    isInSentence(whole.charAt(at - 1) + whole.charAt(at + word.length)) ? `${SEAM}${withNumbersApart(word, SEAM)}${SEAM}` : word);

/** "Mia5" is a name and a number; "A4", "1st" and "5pm" are one word each. */
export const withNumbersApart = (word: string, seam: string): string =>
  word.replace(/(?<=\p{L}{3})(?=\p{Nd})|(?<=\p{Nd})(?=\p{L}{3})/gu, seam);

/** To Unicode, the sign that makes a Japanese vowel long belongs to no script. */
export const isInSentence = (letters: string): boolean => letters.includes("ー") || leavesNoSpaces(letters);
