import { type ElementRecord, Textbox } from "../../model";
import type { Hook } from "../../util/install-once";
import { withProps } from "../../util/with-props";
import { hasJoinedLetters } from "./stretches";

/** How much more room letters may take joined than one by one. */
const GROWTH = 1.3;

/** Boxes from before joined letters were measured as they are drawn may be a little too narrow: a title that was one line stays one. */
export const UnbrokenLinesHook: Hook = {
  hook() {
    const { fromObject } = Textbox;
    Textbox.fromObject = async function (this: typeof Textbox, record: ElementRecord) {
      const text = (await fromObject.call(this, record as never)) as Textbox;
      if (hasJoinedLetters(text) && text.height > record.height! + 1) growIfUnbroken(text, record.height!);
      return text;
    } as typeof fromObject;
  },
};

function growIfUnbroken(text: Textbox, height: number): void {
  const { width } = text;
  const side = text.textAlign === "left" || text.textAlign === "right" ? text.textAlign : "center";
  const anchor = withProps(text, { height }, () => text.getPointByOrigin(side, "center"));
  text.set({ width: width * GROWTH });
  const wasUnbroken = text._textLines.length === text._unwrappedTextLines.length && Math.abs(text.height - height) < 1;
  const longest = Math.max(...text._textLines.map((_, line) => text.getLineWidth(line)));
  text.set({ width: wasUnbroken ? Math.ceil(longest) + 1 : width });
  if (wasUnbroken) text.setPositionByOrigin(anchor, side, "center");
}
