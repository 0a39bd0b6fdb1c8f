import { type FabricObject, IText, Textbox } from "../model";
import type { Hook } from "../util/install-once";

/** A text box that is typed into grows in the same way as one that is changed beside the page. */
export const GrownBoxHook: Hook = {
  hook() {
    Textbox.prototype.updateFromTextArea = function (this: Textbox) {
      growAsNeeded(this, () => IText.prototype.updateFromTextArea.call(this));
    };
  },
};

/** For what makes letters wider or narrower: a text box that is too narrow for its longest word grows from the side where its lines begin, or from its middle, for as long as it has to. */
export function growAsNeeded(text: FabricObject, change: () => void): void {
  if (!(text instanceof Textbox)) return change();
  const { width: shown, textAlign } = text;
  const side = textAlign === "center" || textAlign === "right" ? textAlign : "left";
  const place = text.getPositionByOrigin(side, "top");
  // Kept with the text, so that a copy goes back, too, and so does one that was saved or undone.
  const { grownFrom, grownTo } = text.zunStyles ?? {};
  const isGrown = Math.abs(Number(grownTo) - shown) < 0.01;
  const width = (isGrown && Number(grownFrom)) || shown;
  change();
  if (text.width !== width) text.set({ width });
  const { grownFrom: _from, grownTo: _to, ...styles } = text.zunStyles ?? {};
  if (text.width !== width) text.set({ zunStyles: { ...styles, grownFrom: width, grownTo: text.width } });
  else if (grownTo !== undefined) text.set({ zunStyles: styles });
  if (text.width !== shown) text.setPositionByOrigin(place, side, "top");
}
