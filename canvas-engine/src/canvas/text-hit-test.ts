import { Canvas, type FabricObject, type Point, Textbox, util } from "../model";
import { isText } from "../util/kinds";
import type { Hook } from "../util/install-once";

export const TextHitTestHook: Hook = {
  hook() {
    const checkTarget = Canvas.prototype._checkTarget;

    // A text's box is mostly empty: a click between its lines is meant for what lies beneath.
    Canvas.prototype._checkTarget = function (object, pointer) {
      // The box of the price that is open often reaches over the next one: who presses there means that.
      if (object instanceof Textbox && object.isEditing && !this.textEditingManager["target"] && !isOnLine(object, pointer)) {
        const others = this.getObjects().filter((other) => other !== object && isText(other) && other.selectable);
        if (others.some((other) => this._checkTarget(other, pointer))) return false;
      }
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

/** Between a line's first letter and its last, also where there is no ink. */
export function isOnLine(text: Textbox, pointer: Point): boolean {
  const { x, y } = pointer.transform(util.invertTransform(text.calcTransformMatrix()));
  let top = -text.height / 2;
  return text._textLines.some((_, line) => {
    const left = text._getLineLeftOffset(line) - text.width / 2;
    const height = text.getHeightOfLine(line);
    const isHere = x > left && x < left + text.getLineWidth(line) && y > top && y < top + height / text.lineHeight;
    top += height;
    return isHere;
  });
}
