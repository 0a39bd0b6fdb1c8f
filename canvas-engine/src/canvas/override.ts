import { Canvas } from "../model";
import type { Hook } from "../util/install-once";

export const OverrideHook: Hook = {
  hook() {
    const discardActiveObject = Canvas.prototype._discardActiveObject;

    // Picking a colour presses on objects all over the page: what is selected has to stay so.
    Canvas.prototype._discardActiveObject = function (this: Canvas, ...args) {
      return globalThis.eyeDropper ? false : discardActiveObject.apply(this, args);
    } as typeof discardActiveObject;
  },
};
