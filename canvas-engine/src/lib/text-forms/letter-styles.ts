import type { FabricText, TextStyle } from "../../model";

type Styled = Pick<FabricText, "text" | "styles" | "graphemeSplit">;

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
export function letterPlaces({ text, graphemeSplit }: Pick<FabricText, "text" | "graphemeSplit">): LetterPlace[] {
  const places: LetterPlace[] = [];
  let unit = 0;
  text.split(/(\r?\n)/).forEach((part, index) => {
    if (index % 2 === 1) unit += part.length;
    else {
      graphemeSplit(part).forEach((letter, column) => {
        places.push({ letter, unit, line: index / 2, column });
        unit += letter.length;
      });
    }
  });
  return places;
}

/** The styles of a text box as a curve keeps them: all on one line. */
export function stylesOfCurve(text: Styled): TextStyle {
  const styled = letterPlaces(text).flatMap(({ unit, line, column }) => (text.styles?.[line]?.[column] ? [[unit, { ...text.styles[line][column] }]] : []));
  return styled.length > 0 ? { 0: Object.fromEntries(styled) } : {};
}

/** And back: by line and column. */
export function stylesOfLines(curve: Styled): TextStyle {
  const styles: TextStyle = {};
  for (const { unit, line, column } of letterPlaces(curve)) {
    const own = curve.styles?.[0]?.[unit];
    if (own) (styles[line] ??= {})[column] = { ...own };
  }
  return styles;
}
