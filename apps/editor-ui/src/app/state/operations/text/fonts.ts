import { keepPlace } from "@wenucraft/canvas-engine";
import type { Editing } from "../../editing/editing";
import { isText, type TextObject } from "../../editing/texts";
import { readTextStyle, writeStyle } from "./typography";

/** Choosing a font from a list: it shows on the selected texts before it is kept. */
export const fonts = (editing: Editing) => {
  const texts = () => editing.eachTarget().filter(isText);

  function changeTo(family: string, changed: TextObject[]): void {
    editing.fonts.markAvailable(family);
    for (const text of changed) writeStyle(text, "fontFamily", withFallbacks(family, readTextStyle(text)!.fontFamily));
  }

  return {
    /** Null puts back what each text and each character had. Nothing counts as changed. */
    tryFont(family: string | null): void {
      editing.tryOn(null);
      const changed = texts();
      if (!family || changed.length === 0) return;
      const before = changed.map((text) => ({ text, fontFamily: text.fontFamily, styles: structuredClone(text.get("styles")) }));
      editing.tryOn({
        show() {
          changeTo(family, changed);
          editing.bringAlong(changed);
        },
        putBack() {
          for (const { text, ...own } of before) keepPlace(text, () => text.set(structuredClone(own)));
          editing.bringAlong(changed);
        },
      });
    },

    /** Each text keeps its own fallbacks behind the new font. One undo step, however many were tried. */
    pickFont(family: string): void {
      editing.tryOn(null);
      const changed = texts();
      if (changed.length === 0) return;
      editing.change(changed, () => changeTo(family, changed));
    },
  };
};

const withFallbacks = (family: string, stack: string) => [family, ...stack.split(",").slice(1)].join(",");
