import { Canvas, type FabricObject, type Point, util } from "../model";
import { isText } from "../util/kinds";
import type { Hook } from "../util/install-once";

export const TextHitTestHook: Hook = {
  hook() {
    const checkTarget = Canvas.prototype._checkTarget;

    // A text's box is mostly empty: a click between its lines is meant for what lies beneath.
    Canvas.prototype._checkTarget = function (object, pointer) {
      if ("isEditing" in object && object.isEditing && isBesideLine(object, pointer, this.targetFindTolerance / this.getZoom())) return true;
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

/** Who chooses the letters of a line often begins a little before its first one. */
function isBesideLine(text: FabricObject, pointer: Point, reach: number): boolean {
  const { x, y } = pointer.transform(util.invertTransform(text.calcTransformMatrix()));
  return Math.abs(y) < text.height / 2 && Math.abs(x) < text.width / 2 + reach / text.getObjectScaling().x;
}
