import type { FabricText, TextStyle, TextStyleDeclaration } from "../model";
import { isLineEnd, placesOf, splitLetters } from "./letter-styles";

type Styled = Pick<FabricText, "text" | "styles" | "graphemeSplit">;

/** A letter and what it has of its own. A line's end is one, too. */
export interface Letter {
  letter: string;
  look: TextStyleDeclaration | undefined;
}

/** A text's letters in a row: wherever one moves, it takes its look along. */
export function lettersOf(text: Styled): Letter[] {
  const letters = splitLetters(text, text.text);
  const places = stylePlaces(letters, text);
  let look: Letter["look"];
  return letters.map((letter, index) => {
    const place = places[index];
    // Who goes on at a line's end goes on in the look of its last letter.
    if (place) look = text.styles?.[place.row]?.[place.column];
    return { letter, look };
  });
}

/** Puts others in the place of letters. They look as they did elsewhere, or like the first that they replace. */
export function replaceLetters(letters: Letter[], start: number, end: number, others: string[], looks?: Letter["look"][]): Letter[] {
  // The object model may count further than the text goes.
  const [from, to] = [start, end].map((place) => Math.min(place, letters.length - 1)) as [number, number];
  const look = to > from ? letters[from]!.look : lookAt(letters, from, others.length);
  const rest = letters.slice(to);
  // So does who writes on a line that was emptied.
  if (to > from && isLineEnd(rest[0]!.letter)) rest[0] = { letter: rest[0]!.letter, look };
  return [...letters.slice(0, from), ...others.map((letter, index) => ({ letter, look: looks ? looks[index] : look })), ...rest];
}

/** Letters that come in go on like the one before. At the start of a line, a single one belongs to the word there; several are words of their own. */
function lookAt(letters: Letter[], place: number, count: number): Letter["look"] {
  const [before, next] = [letters[place - 1], letters[place]!];
  if (before && !isLineEnd(before.letter)) return before.look;
  return count === 1 || isLineEnd(next.letter) ? next.look : undefined;
}

/** Gives a text these looks, in the form in which the object model keeps them. */
export function dress(text: FabricText, letters: Letter[]): void {
  const styles: TextStyle = {};
  stylePlaces(letters.map(({ letter }) => letter), text).forEach((place, index) => {
    const { look } = letters[index]!;
    if (place && look && Object.keys(look).length > 0) (styles[place.row] ??= {})[place.column] = { ...look };
  });
  if (!text.isEmptyStyles() || Object.keys(styles).length > 0) text.styles = styles;
}

/** Where each letter's style is kept: for a curve, all on one line. A line's end has one only while the line is empty. */
function stylePlaces(letters: string[], text: object): ({ row: number; column: number } | null)[] {
  const isCurve = "setText" in text;
  return placesOf(letters).map(({ letter, unit, line, column }) => {
    if (isLineEnd(letter) && column > 0) return null;
    return isCurve ? { row: 0, column: unit } : { row: line, column };
  });
}
