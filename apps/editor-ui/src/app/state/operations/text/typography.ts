import { FormatText, keepPlace, type LetterPlace, letterPlaces } from "@wenucraft/canvas-engine";
import { parseFontStack } from "@wenucraft/design-format";
import type { Editing, PageObject } from "../../editing/editing";
import { editedRange, hasCharStyles, isText, type TextObject, type TextRange } from "../../editing/texts";
import { align, alignmentOf, type CurveSummary, isCurved, readCurve } from "./shaping/curves";
import { readTextPath, type TextPathSummary } from "./shaping/text-paths";

export interface TextStyleSummary {
  /** The whole font stack. */
  fontFamily: string;
  bold: boolean;
  italic: boolean;
  underline: boolean;
  /** "justify", also where the last line of a paragraph isn't filled. */
  textAlign: string;
  lineHeight: number;
  charSpacing: number;
  /** The characters selected while the text is edited; all but the last three of the fields above are then theirs. */
  range: TextRange | null;
  color: string | null;
  /** The characters show more than one colour. */
  mixedColor: boolean;
  /** Both for a text box, which could take either form; else the one that the text has. */
  curved: CurveSummary | null;
  path: TextPathSummary | null;
}

export type CharacterStyle = "fontFamily" | "fontWeight" | "fontStyle" | "underline";

type StyleAtRange = Partial<Record<CharacterStyle | "fill", unknown>>;

interface ParagraphPatch {
  textAlign?: string;
  lineHeight?: number;
  charSpacing?: number;
}

export const typography = (editing: Editing) => {
  const texts = () => editing.eachTarget().filter(isText);

  /** On the characters selected while typing, else on each selected text as a whole. */
  function setTextStyle(name: CharacterStyle, value: string | boolean, commit = true): void {
    const changed = texts();
    if (changed.length === 0) return;
    if (name === "fontFamily") editing.fonts.markAvailable(parseFontStack(String(value))[0] ?? "");
    editing.change(changed, () => changed.forEach((text) => writeStyle(text, name, value)), commit);
  }

  function toggle(key: "bold" | "italic" | "underline", name: CharacterStyle, on: string | true, off: string | false): void {
    const [first, ...others] = texts().map((text) => readTextStyle(text)![key]);
    if (first === undefined) return;
    // Where the texts disagree, the first press turns it on for all.
    const isOn = first && others.every(Boolean);
    setTextStyle(name, isOn ? off : on);
  }

  return {
    setTextStyle,
    toggleBold: (): void => toggle("bold", "fontWeight", "bold", "normal"),
    toggleItalic: (): void => toggle("italic", "fontStyle", "italic", "normal"),
    toggleUnderline: (): void => toggle("underline", "underline", true, false),

    /** On whole texts, also while a part is selected. */
    setParagraph(patch: ParagraphPatch, commit = true): void {
      const changed = texts();
      if (changed.length === 0) return;
      const { textAlign, ...others } = patch;
      const set = (text: TextObject) => {
        if (textAlign !== undefined) align(text, textAlign);
        text.set(others);
      };
      editing.change(changed, () => changed.forEach((text) => keepPlace(text, () => set(text))), commit);
    },
  };
};

export function writeStyle(text: TextObject, name: CharacterStyle, value: string | boolean): void {
  if (!hasCharStyles(text)) {
    text.set(name, value);
    return;
  }
  keepPlace(text, () => {
    FormatText.setStyle(text, name, value, editedRange(text) !== null);
    text.initDimensions();
  });
}

export function readTextStyle(object: PageObject): TextStyleSummary | null {
  if (!isText(object)) return null;
  const range = editedRange(object);
  const selected: StyleAtRange[] = range && hasCharStyles(object) ? object.getSelectionStyles(range.start, range.end, true) : [];
  const atRange = selected[0] ?? {};
  const letters = range ? [atRange] : letterStyles(object);
  const pick = (key: keyof StyleAtRange) => {
    // Letters may all be bold in a text that isn't, as when only its headline is left.
    const own = letters.every((letter) => letter[key] === letters[0]![key]) ? letters[0]?.[key] : undefined;
    return own === undefined || own === "" ? object.get(key) : own;
  };
  const weight = pick("fontWeight");
  return {
    fontFamily: String(pick("fontFamily") ?? ""),
    bold: weight === "bold" || Number(weight) >= 600,
    italic: pick("fontStyle") === "italic",
    underline: Boolean(pick("underline")),
    textAlign: alignmentOf(object).split("-")[0]!,
    lineHeight: object.lineHeight ?? 1.16,
    charSpacing: object.charSpacing ?? 0,
    range,
    curved: readCurve(object),
    path: readTextPath(object),
    ...(range ? { color: colourText(pick("fill")), mixedColor: selected.some(({ fill }) => fill !== atRange.fill) } : colourOf(object)),
  };
}

const colourText = (paint: unknown) => (typeof paint === "string" ? paint : null);

/** The colour that all characters share, else one that is drawn. */
function colourOf(text: TextObject): Pick<TextStyleSummary, "color" | "mixedColor"> {
  const [first, ...others] = textColours(text);
  return { color: others.length === 0 ? first! : colourText(text.fill), mixedColor: others.length > 0 };
}

/** The text's own, where its characters show no others. */
export function textColours(text: TextObject): (string | null)[] {
  const own = colourText(text.fill);
  const shown = new Set(characterColours(text, own));
  return shown.size > 0 ? [...shown] : [own];
}

const characterColours = (text: TextObject, own: string | null) => letterStyles(text).map(({ fill }) => colourText(fill) ?? own);

function letterStyles(text: TextObject): StyleAtRange[] {
  if (!hasCharStyles(text)) return [];
  // A curve keeps all its letters' styles on one line.
  const styleOf = ({ line, column, unit }: LetterPlace) => (isCurved(text) ? text.styles[0]?.[unit] : text.styles[line]?.[column]);
  return letterPlaces(text).map((place) => styleOf(place) ?? {});
}
