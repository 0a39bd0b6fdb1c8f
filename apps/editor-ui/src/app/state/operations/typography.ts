import { FormatText } from "@wenucraft/canvas-engine";
import { parseFontStack } from "@wenucraft/design-format";
import { editedRange, hasCharStyles, isText, type TextObject } from "../editing/texts";
import { readTextStyle } from "../selection/text-style";
import type { Editing } from "../editing/editing";

export type CharacterStyle = "fontFamily" | "fontWeight" | "fontStyle" | "underline";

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
    for (const text of changed) writeStyle(text, name, value);
    tellFollowers(editing, changed, name);
    editing.afterStyle(changed, commit);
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
      for (const text of changed) text.set(patch);
      for (const name of Object.keys(patch) as (keyof ParagraphPatch)[]) tellFollowers(editing, changed, name);
      editing.afterStyle(changed, commit);
    },
  };
};

export function writeStyle(text: TextObject, name: CharacterStyle, value: string | boolean): void {
  if (!hasCharStyles(text)) {
    text.set(name, value);
    return;
  }
  FormatText.setStyle(text, name, value, editedRange(text) !== null);
  text.initDimensions();
}

/** What follows a text takes its new look too: the copy by which it masks a picture, and the texts that repeat it. */
export function tellFollowers(editing: Editing, texts: TextObject[], name: CharacterStyle | keyof ParagraphPatch): void {
  if (name === "fontWeight" || name === "fontStyle" || name === "underline") {
    for (const text of texts) {
      globalThis.clipPaths?.[text.id ?? ""]?.set({ [name]: text.get(name), styles: text.get("styles") });
    }
  } else {
    editing.canvas()!.fire("zun_after_object_update", { type: name });
  }
  editing.canvas()!.fire("zun_object_moving", undefined);
}
