import { isText, type TextObject } from "../editing/texts";
import { readTextStyle } from "../selection/text-style";
import { tellFollowers, writeStyle } from "./typography";
import type { Editing } from "../editing/editing";

/** Choosing a font from a list: it shows on the selected texts before it is kept. */
export const fonts = (editing: Editing) => {
  const texts = () => editing.eachTarget().filter(isText);

  function changeTo(family: string, changed: TextObject[]): void {
    editing.fonts.markAvailable(family);
    for (const text of changed) writeStyle(text, "fontFamily", withFallbacks(family, readTextStyle(text)!.fontFamily));
    tellFollowers(editing, changed, "fontFamily");
  }

  return {
    /** Null puts back what each text and each character had. Nothing counts as changed. */
    tryFont(family: string | null): void {
      editing.tryOn(null);
      const changed = texts();
      if (!family || changed.length === 0) return;
      const before = changed.map((text) => ({ text, fontFamily: text.fontFamily, styles: structuredClone(text.get("styles")) }));
      editing.tryOn({
        show: () => changeTo(family, changed),
        putBack() {
          for (const { text, ...own } of before) text.set(structuredClone(own));
          tellFollowers(editing, changed, "fontFamily");
        },
      });
    },

    /** Each text keeps its own fallbacks behind the new font. One undo step, however many were tried. */
    pickFont(family: string): void {
      editing.tryOn(null);
      const changed = texts();
      if (changed.length === 0) return;
      changeTo(family, changed);
      editing.afterStyle(changed, true);
    },
  };
};

const withFallbacks = (family: string, stack: string) => [family, ...stack.split(",").slice(1)].join(",");
