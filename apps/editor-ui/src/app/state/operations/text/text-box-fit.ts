import { model, startingSide } from "@wenucraft/canvas-engine";
import { isBeingTyped } from "../../editing/texts";
import type { Editing, PageObject } from "../../editing/editing";

/** Only when asked for: boxes are often wide so that a longer name still fits on its line. */
export const textBoxFit = (editing: Editing) => ({
  canFitTextBox: (): boolean => fittingWidth(editing.active()) !== null,

  /** Brings a text box in to its longest line; the side to which the text is aligned stays. */
  fitTextBox(): boolean {
    const text = editing.active() as model.Textbox;
    const width = fittingWidth(text);
    if (width === null) return false;
    const side = startingSide(text);
    const anchor = text.getPointByOrigin(side, "center");
    editing.change([text], () => {
      text.set({ width });
      text.setPositionByOrigin(anchor, side, "center");
    });
    return true;
  },
});

/** Null where there is nothing to bring in. */
function fittingWidth(object: PageObject | null): number | null {
  if (!(object instanceof model.Textbox) || object.type !== "textbox" || isBeingTyped(object) || object.locked) return null;
  const longest = Math.max(0, ...object.textLines.map((_line, index) => object.getLineWidth(index)));
  const width = Math.ceil(longest) + 1;
  return longest > 0 && width < object.width ? width : null;
}
