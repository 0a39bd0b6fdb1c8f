import { isPattern, model, seenPartsOf } from "@wenucraft/canvas-engine";
import type { PageCanvas, PageObject } from "../editing/editing";

/** A frame chooses what is seen in it: the hidden rest of a masked picture may lie over its neighbours, and so may the empty part of a text's box. */
export function meanWhatIsSeenWithFrame(canvas: PageCanvas): void {
  const collect = canvas.collectObjects;
  canvas.collectObjects = function (frame, options) {
    const area = new model.Rect({ ...frame, strokeWidth: 0 });
    return collect.call(this, frame, options).filter((found) => {
      const object = found as PageObject;
      if (liesInHollow(frame, object)) return false;
      const mask = object.clipPath as PageObject | undefined;
      // A pattern lies all over the page unless a mask bounds it, and nobody sees which of its tiles is the first.
      if (!mask?.absolutePositioned || mask.inverted) return !isPattern(object) && isSeenIn(area, object);
      // It was moved along with the mask that a person sees.
      mask.setCoords();
      return isSeenIn(area, mask);
    });
  };
}

const isSeenIn = (area: PageObject, object: PageObject) => seenPartsOf(object).some((part) => part.intersectsWithObject(area));

/** Whether the frame was drawn within a border, such as the one around a menu, and doesn't touch its line. */
function liesInHollow({ left, top, width, height }: Parameters<PageCanvas["collectObjects"]>[0], object: PageObject): boolean {
  const isRound = object.type === "ellipse" || object.type === "circle";
  if (!(isRound || object.type === "rect") || (object.fill && object.fill !== "none")) return false;
  const toObject = model.util.invertTransform(object.calcTransformMatrix());
  const corners = [[left, top], [left + width, top], [left, top + height], [left + width, top + height]] as const;
  return corners.every(([x, y]) => {
    const at = new model.Point(x, y).transform(toObject);
    const across = Math.abs(at.x) / ((object.width - object.strokeWidth) / 2);
    const down = Math.abs(at.y) / ((object.height - object.strokeWidth) / 2);
    return (isRound ? Math.hypot(across, down) : Math.max(across, down)) < 1;
  });
}
