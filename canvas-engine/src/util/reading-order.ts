import createBidi from "bidi-js";

/** Hebrew and Arabic, and the mark that makes signs read as they do. */
const RIGHT_TO_LEFT = /[\u0590-\u08ff\u200f\ufb1d-\ufdff\ufe70-\ufefc]/;

export type Direction = "ltr" | "rtl";

/** Whether the words of a text stand in another order than they are written in. */
export const readsRightToLeft = (text: string): boolean => RIGHT_TO_LEFT.test(text);

/** Whether it holds letters of both directions. */
export const readsBothWays = (text: string): boolean => new Set(text.match(/\p{L}/gu)?.map(readsRightToLeft)).size > 1;

/** The direction of a text's first letter: digits and signs follow it. */
export function directionOf(text: string): Direction | undefined {
  const letter = /\p{L}/u.exec(text);
  return letter ? (readsRightToLeft(letter[0]) ? "rtl" : "ltr") : undefined;
}

export interface Directions {
  /** For each code unit how deeply it is nested in the other direction: odd ones read from right to left. */
  levels: ArrayLike<number>;
  /** Brackets and the like that show their mirror image, by their place. */
  mirrored: ReadonlyMap<number, string>;
}

const bidi = createBidi();

/** The library takes both code units of each for Latin letters. The letters in flags and squares, which aren't among these, do read as such. */
const EMOJI = /[\u{1f000}-\u{1f0ff}\u{1f300}-\u{1faff}\u{e0020}-\u{e007f}]/gu;

export function directionsOf(text: string, base: Direction): Directions {
  if (base === "ltr" && !readsRightToLeft(text)) return { levels: new Uint8Array(text.length), mirrored: new Map() };
  const { levels } = bidi.getEmbeddingLevels(text.replace(EMOJI, "\ufffc\ufffc"), base);
  return { levels, mirrored: bidi.getMirroredCharactersMap(text, levels) };
}

/** Stretches of one line as they are seen, from left to right. */
export function inOrderOfSight<S extends { level: number }>(stretches: S[]): S[] {
  const seen = [...stretches];
  for (let level = Math.max(0, ...seen.map((stretch) => stretch.level)); level > 0; level--) {
    for (let start = 0; start < seen.length; start++) {
      let end = start;
      while (end < seen.length && seen[end]!.level >= level) end++;
      if (end > start) seen.splice(start, end - start, ...seen.slice(start, end).reverse());
      start = end;
    }
  }
  return seen;
}

/** Part of a line that stands by itself where the line bends. */
export interface Piece {
  shown: string;
  /** The place of its first letter in the line as written. */
  at: number;
  level: number;
  /** It holds several letters, which join. */
  isWord: boolean;
}

/** One whose neighbours join it. */
export const isArabicLetter = (letter: string) => /^(?=\p{L})\p{Script_Extensions=Arabic}/u.test(letter);

/** A line's letters as they are seen, from left to right. Arabic ones join, so their words stay whole. */
export function piecesInSight(letters: string[], base: Direction): Piece[] {
  const line = letters.join("");
  const { levels, mirrored } = directionsOf(line, base);
  const pieces: Piece[] = [];
  let unit = 0;
  letters.forEach((letter, at) => {
    const last = pieces.at(-1);
    if (last && isArabicLetter(letter) && isArabicLetter(last.shown)) Object.assign(last, { shown: last.shown + letter, isWord: true });
    else if (letter) pieces.push({ shown: mirrored.get(unit) ?? letter, at, level: levels[unit]!, isWord: false });
    unit += letter.length;
  });
  return inOrderOfSight(pieces);
}
