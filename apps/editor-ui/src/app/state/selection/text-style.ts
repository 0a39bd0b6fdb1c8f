import type { PageObject } from "../editing/editing";
import { editedRange, hasCharStyles, isText, type TextObject, type TextRange } from "../editing/texts";

export interface TextStyleSummary {
  /** The whole font stack. */
  fontFamily: string;
  bold: boolean;
  italic: boolean;
  underline: boolean;
  textAlign: string;
  lineHeight: number;
  charSpacing: number;
  /** The characters selected while the text is edited; all but the last three of the fields above are then theirs. */
  range: TextRange | null;
  color: string | null;
  /** The characters show more than one colour. */
  mixedColor: boolean;
}

type CharacterStyle = Partial<Record<"fontFamily" | "fontWeight" | "fontStyle" | "underline" | "fill", unknown>>;

export function readTextStyle(object: PageObject): TextStyleSummary | null {
  if (!isText(object)) return null;
  const range = editedRange(object);
  const atRange: CharacterStyle = range && hasCharStyles(object) ? object.getSelectionStyles(range.start, range.start + 1, true)[0] : {};
  const pick = (key: keyof CharacterStyle) => {
    const own = atRange[key];
    return own === undefined || own === "" ? object.get(key) : own;
  };
  const weight = pick("fontWeight");
  return {
    fontFamily: String(pick("fontFamily") ?? ""),
    bold: weight === "bold" || Number(weight) >= 600,
    italic: pick("fontStyle") === "italic",
    underline: Boolean(pick("underline")),
    textAlign: object.textAlign ?? "left",
    lineHeight: object.lineHeight ?? 1.16,
    charSpacing: object.charSpacing ?? 0,
    range,
    ...(range ? { color: colourText(pick("fill")), mixedColor: false } : colourOf(object)),
  };
}

const colourText = (paint: unknown) => (typeof paint === "string" ? paint : null);

/** The colour that all characters share, else one that is drawn. */
function colourOf(text: TextObject): Pick<TextStyleSummary, "color" | "mixedColor"> {
  const own = colourText(text.fill);
  const shown = new Set(characterColours(text, own));
  return { color: shown.size === 1 ? [...shown][0] : own, mixedColor: shown.size > 1 };
}

function characterColours(text: TextObject, own: string | null): (string | null)[] {
  if (!hasCharStyles(text)) return [];
  return text.text.split("\n").flatMap((line, row) => {
    const styles = text.styles[row];
    if (!styles) return line ? [own] : [];
    return Array.from(line, (_character, column) => colourText(styles[column]?.fill) ?? own);
  });
}
