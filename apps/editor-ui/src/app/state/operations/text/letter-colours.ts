import { type LetterPlace, letterPlaces, type model } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../editing/editing";
import { isText, type TextObject } from "../../editing/texts";

export interface LetterColor {
  /** In the whole text, each line break counting as one. */
  index: number;
  ch: string;
  color: string;
}

type Styles = model.TextStyle;
type LetterText = TextObject & Pick<model.IText, "styles" | "graphemeSplit">;

/** Longer texts have no list of their letters. */
const MOST_LETTERS = 300;
/** How many lines, and how often the first line's length, a pattern of colours is laid out for. */
const REPEATS = 4;

const hasLetters = (object: PageObject | null): object is LetterText => isText(object) && ["textbox", "curvedText"].includes(object.type);

export function readLetters(object: PageObject): LetterColor[] | null {
  if (!hasLetters(object) || object.text.length > MOST_LETTERS) return null;
  return indexed(object)
    .filter(({ letter }) => letter.trim() !== "")
    .map(({ index, letter, row, column }) => ({ index, ch: letter, color: colourText(object.styles?.[row]?.[column]?.fill) ?? colourText(object.fill) ?? "#000000" }));
}

/** Several colours in one text: letter by letter, or the first line's over and over. */
export const letterColours = (editing: Editing) => {
  const letters = () => {
    const text = editing.active();
    return hasLetters(text) ? text : null;
  };

  return {
    setLetterColor(index: number, color: string, commit = true): void {
      const text = letters();
      const place = text && indexed(text).find((letter) => letter.index === index);
      if (!place) return;
      const { row, column } = place;
      const line = { ...text.styles?.[row], [column]: { ...text.styles?.[row]?.[column], fill: color } };
      editing.change([text], () => text.set({ styles: { ...text.styles, [row]: line } }), commit);
    },

    /** From then on every letter that is typed takes its colour in turn. */
    applyMultipleColors(): void {
      const text = letters();
      const styles = text && repeated(text);
      if (styles) editing.change([text], () => text.set({ styles, zunMultipleStyles: JSON.stringify(styles) }));
    },

    clearMultipleColors(): void {
      const text = letters();
      if (text) editing.change([text], () => text.set({ styles: {}, zunMultipleStyles: "{}" }));
    },
  };
};

/** A curve keeps all its styles on one line, in which some letters count two. */
function indexed(text: LetterText): (LetterPlace & { index: number; row: number })[] {
  if (text.type === "curvedText") return letterPlaces(text).map((place) => ({ ...place, index: place.unit, row: 0, column: place.unit }));
  return letterPlaces(text).map((place, before) => ({ ...place, index: before + place.line, row: place.line }));
}

/** The first line's styles over and over; null while it has none. */
function repeated(text: LetterText): Styles | null {
  const length = indexed(text).filter(({ line }) => line === 0).reduce((end, { column, letter }) => Math.max(end, column + (text.type === "curvedText" ? letter.length : 1)), 0);
  const first = text.styles?.[0] ?? {};
  const last = Math.max(...Object.keys(first).map(Number).filter((column) => column < length && Object.keys(first[column] ?? {}).length > 0));
  if (last < 0) return null;
  const line = () => Object.fromEntries(Array.from({ length: REPEATS * length }, (_letter, column) => [column, first[column % (last + 1)]] as const).filter(([, style]) => style).map(([column, style]) => [column, { ...style }]));
  return Object.fromEntries(Array.from({ length: REPEATS }, (_line, row) => [row, line()]));
}

const colourText = (paint: unknown) => (typeof paint === "string" && paint ? paint : null);
