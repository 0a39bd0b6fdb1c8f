import createBidi from "bidi-js";

/** Hebrew and Arabic. */
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/** Whether the words of a text stand in another order than they are written in. */
export const readsRightToLeft = (text: string): boolean => RIGHT_TO_LEFT.test(text);

export interface Directions {
  /** For each code unit how deeply it is nested in the other direction: odd ones read from right to left. */
  levels: ArrayLike<number>;
  /** Brackets and the like that show their mirror image, by their place. */
  mirrored: ReadonlyMap<number, string>;
}

const bidi = createBidi();

export function directionsOf(text: string, base: "ltr" | "rtl"): Directions {
  if (base === "ltr" && !readsRightToLeft(text)) return { levels: new Uint8Array(text.length), mirrored: new Map() };
  const { levels } = bidi.getEmbeddingLevels(text, base);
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
