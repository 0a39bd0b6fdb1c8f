import { controlsUtils, Textbox, type TransformActionHandler } from "../model";
import type { Hook } from "../util/install-once";

const { changeObjectWidth, wrapWithFireEvent, wrapWithFixedAnchor } = controlsUtils;

/** A text's side handles change the width at which it wraps; they stop short of its longest word. */
export const SetObjectScaleHook: Hook = {
  hook() {
    const { controls } = Textbox.createControls();
    controls.ml.actionHandler = controls.mr.actionHandler = wrapWithFireEvent("resizing", holdingTop(wrapWithFixedAnchor(changeWrapWidth)));
  },
};

/** Its first line stays in place, however many lines there are then. */
const holdingTop = (handler: TransformActionHandler): TransformActionHandler => (event, transform, x, y) => handler(event, { ...transform, originY: "top" }, x, y);

const changeWrapWidth: TransformActionHandler = (event, transform, x, y) => {
  const text = transform.target as Textbox;
  const { width } = text;
  // With Shift or Alt it grows to both sides; the object model sees that only where its top isn't held.
  const originY = transform.originX === "center" ? "center" : transform.originY;
  if (!changeObjectWidth(event, { ...transform, originY }, x, y)) return false;
  if (text.width > text.getMinWidth()) return true;
  text.set({ width });
  return false;
};
