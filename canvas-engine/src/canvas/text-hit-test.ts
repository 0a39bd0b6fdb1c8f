import { Canvas } from "../model";
import { isText } from "../util/kinds";
import type { Hook } from "../util/install-once";

export const TextHitTestHook: Hook = {
  hook() {
    const checkTarget = Canvas.prototype._checkTarget;

    // A text's box is mostly empty: a click between its lines is meant for what lies beneath.
    Canvas.prototype._checkTarget = function (object, pointer) {
      const hasInk = isText(object) && object.opacity > 0;
      if (!hasInk || object.perPixelTargetFind) return checkTarget.call(this, object, pointer);
      object.perPixelTargetFind = true;
      try {
        return checkTarget.call(this, object, pointer);
      } finally {
        object.perPixelTargetFind = false;
      }
    };
  },
};
