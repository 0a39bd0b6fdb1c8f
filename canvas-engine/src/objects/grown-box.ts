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

/** Where its lines begin, or their middle, as the page shows it: in mirror writing they begin on the right. */
export const startingSide = ({ textAlign, flipX }: Textbox) => (textAlign === "center" ? textAlign : textAlign.endsWith("right") !== flipX ? "right" : "left");

/**
 * For what makes letters wider or narrower: a text box that is too narrow for its longest word grows for as long as it has to.
 * It does so from the box that was set, which stays in its place: so it doesn't matter in which order things are set back.
 */
export function growAsNeeded(text: FabricObject, change: () => void): void {
  if (!(text instanceof Textbox)) return change();
  // Kept with the text, so that a copy goes back, too, and so does one that was saved or undone.
  const { grownFrom, grownTo } = text.zunStyles ?? {};
  const isGrown = Math.abs(Number(grownTo) - text.width) < 0.01;
  const width = isGrown ? Number(grownFrom) : text.width;
  const placeOf = (side: "left" | "center" | "right") => text.getPositionByOrigin(side, "top");
  const place = placeOf(startingSide(text));
  text.width = width;
  text.setPositionByOrigin(place, startingSide(text), "top");
  const places = { left: placeOf("left"), center: placeOf("center"), right: placeOf("right") };
  change();
  if (isGrown || text.width !== width) text.set({ width });
  const grows = text.width !== width;
  if (isGrown || grows) text.setPositionByOrigin(places[startingSide(text)], startingSide(text), "top");
  const { grownFrom: _from, grownTo: _to, ...styles } = text.zunStyles ?? {};
  if (grows) text.set({ zunStyles: { ...styles, grownFrom: width, grownTo: text.width } });
  else if (grownTo !== undefined) text.set({ zunStyles: styles });
}
