import { type ElementRecord, Textbox } from "../../model";
import type { Hook } from "../../util/install-once";
import { withProps } from "../../util/with-props";
import { hasJoinedLetters, oneByOne } from "./stretches";

/** How much more room letters may take joined than one by one. In a paragraph, most words make up for the others. */
const GROWTH = { title: 1.7, paragraph: 1.1 };

/** Boxes from before joined letters were measured as they are drawn may be a little too narrow: their texts get no more lines, and stay at their place. */
export const UnbrokenLinesHook: Hook = {
  hook() {
    const { fromObject } = Textbox;
    Textbox.fromObject = async function (this: typeof Textbox, record: ElementRecord) {
      const text = (await fromObject.call(this, record as never)) as Textbox;
      if (!hasJoinedLetters(text)) return text;
      const { width = text.width, height = text.height } = record;
      const side = text.textAlign === "left" || text.textAlign === "right" ? text.textAlign : "center";
      const anchor = withProps(text, { width, height }, () => text.getPointByOrigin(side, "top"));
      if (text.height > height + 1) growToLines(text, height);
      // The object model itself makes a box as wide as its longest word.
      if (text.width > width + 1) text.setPositionByOrigin(anchor, side, "top");
      return text;
    } as typeof fromObject;
  },
};

/** To the narrowest box in which the text is as high as it was, if that is only a little wider. */
function growToLines(text: Textbox, height: number): void {
  const { width } = text;
  const isEnough = (tried: number) => text.set({ width: tried }).height < height + 1;
  // If not even letters one by one have room, the text was stored in another font: on more lines, it stays on its page.
  if (!oneByOne(() => isEnough(width))) return void text.set({ width });
  const isTitle = isEnough(width * GROWTH.title) && text.height > height - 1 && text._textLines.length === text._unwrappedTextLines.length;
  let [narrow, wide] = [width, width * GROWTH[isTitle ? "title" : "paragraph"]];
  if (!isEnough(wide)) return void text.set({ width });
  while (wide - narrow > 1) {
    const middle = (narrow + wide) / 2;
    if (isEnough(middle)) wide = middle;
    else narrow = middle;
  }
  text.set({ width: Math.ceil(wide) });
}
