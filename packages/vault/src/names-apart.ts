import { leavesNoSpaces } from "@wenucraft/design-format";

/** A space without a width parts words for the index. What people read and seek goes without. */
export const SEAM = "\u200b";

/** In the midst of a Chinese sentence, what is written in Latin letters and digits is a word of its own: a name, a year, "A4". */
export const withNamesApart = (text: string): string =>
  text.replace(/[\p{Script=Latin}\p{Nd}]+/gu, (word, at: number) =>
    isInSentence(text.charAt(at - 1) + text.charAt(at + word.length)) ? `${SEAM}${withNumbersApart(word, SEAM)}${SEAM}` : word);

/** "Mia5" and "5pm" are two words, as if a space stood between them; "A4" and "1st" are one. */
export const withNumbersApart = (word: string, seam: string): string =>
  word.replace(/(?<=\p{L}{2})(?=\p{Nd})|(?<=\p{Nd})(?!(st|nd|rd|th)\b)(?=\p{L}{2})/giu, seam);

/** The index passes over accents that are characters of their own. In one with their letter, it knows those of Latin letters only. */
export const withAccentsApart = (text: string): string =>
  text.replace(/[\p{Script=Greek}\p{Script=Cyrillic}]+/gu, (letters) => letters.normalize("NFD"));

/** To Unicode, the sign that makes a Japanese vowel long belongs to no script. */
export const isInSentence = (letters: string): boolean => letters.includes("ー") || leavesNoSpaces(letters);
