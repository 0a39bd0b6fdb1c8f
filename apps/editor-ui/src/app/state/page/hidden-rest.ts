import type { PageCanvas, PageObject } from "../editing/editing";

/** The outline within which a masked picture is seen. */
export function seenWithin({ clipPath: mask }: Pick<PageObject, "clipPath">) {
  if (!mask?.absolutePositioned || mask.inverted) return undefined;
  // It was moved along with the mask that a person sees.
  mask.setCoords();
  return mask;
}

/** The hidden rest of a masked picture may lie over its neighbours: a click there is meant for them. */
export function clickThroughHiddenRest(canvas: PageCanvas): void {
  const { _checkTarget: isHit, findTarget } = canvas;
  canvas._checkTarget = function (object, point) {
    return isHit.call(this, object, point) && (seenWithin(object)?.containsPoint(point) ?? true);
  };
  canvas.findTarget = function (event) {
    const found = findTarget.call(this, event);
    const chosen = this.getActiveObject();
    // Once the picture is chosen, it can be dragged by its whole frame.
    const isHeld = chosen && seenWithin(chosen) && !event.shiftKey && isHit.call(this, chosen, this.getScenePoint(event));
    return isHeld ? { ...found, target: chosen } : found;
  };
}
