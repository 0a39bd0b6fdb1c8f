import type { FabricText, TextStyle } from "../model";

type Styled = Pick<FabricText, "text" | "styles" | "graphemeSplit" | "zunMultipleStyles">;

/** The styles that a text keeps whatever is typed: as many lines and letters of them as it may ever get. */
export function pinnedStyles({ zunMultipleStyles: json }: Pick<FabricText, "zunMultipleStyles">): TextStyle | undefined {
  if (!json || json === "{}" || json === "[]") return undefined;
  try {
    return (JSON.parse(json) as TextStyle | null) ?? undefined;
  } catch {
    return undefined;
  }
}

/** A letter by the two ways in which texts count them. */
export interface LetterPlace {
  letter: string;
  /** In the whole text: how a curve counts, for which some letters are two. */
  unit: number;
  /** How a text box counts. */
  line: number;
  column: number;
}

/** Every letter of a text but its line breaks. */
export const letterPlaces = (text: Pick<FabricText, "text" | "graphemeSplit">): LetterPlace[] =>
  placesOf(splitLetters(text, text.text)).filter(({ letter }) => !isLineEnd(letter));

/** Each line with its end. */
export const splitLetters = ({ graphemeSplit }: Pick<FabricText, "graphemeSplit">, words: string): string[] =>
  [...words.split(/(\r?\n)/), "\n"].flatMap((part, index) => (index % 2 === 1 ? [part] : graphemeSplit(part)));

export const isLineEnd = (letter: string): boolean => letter.endsWith("\n");

export function placesOf(letters: string[]): LetterPlace[] {
  let [unit, line, column] = [0, 0, 0];
  return letters.map((letter) => {
    const place = { letter, unit, line, column };
    unit += letter.length;
    [line, column] = isLineEnd(letter) ? [line + 1, 0] : [line, column + 1];
    return place;
  });
}

/** The styles of a text box as a curve keeps them: all on one line. Pinned ones go on behind the last letter. */
export function stylesOfCurve(text: Styled): TextStyle {
  const styled = letterPlaces(text).flatMap(({ unit, line, column }) => (text.styles?.[line]?.[column] ? [[unit, { ...text.styles[line][column] }]] : []));
  const next = text.graphemeSplit(text.text.split(/\r?\n/).at(-1)!).length;
  const ahead = Object.entries(pinnedStyles(text)?.[0] ?? {}).flatMap(([column, style]) => (Number(column) >= next ? [[text.text.length + Number(column) - next, { ...style }]] : []));
  return styled.length + ahead.length > 0 ? { 0: Object.fromEntries([...styled, ...ahead]) } : {};
}

/** And back: by line and column. */
export function stylesOfLines(curve: Styled): TextStyle {
  const styles: TextStyle = pinnedStyles(curve) ?? {};
  for (const { unit, line, column } of letterPlaces(curve)) {
    const own = curve.styles?.[0]?.[unit];
    if (own) (styles[line] ??= {})[column] = { ...own };
    else delete styles[line]?.[column];
  }
  return styles;
}
