import { isPattern, model, seenPartsOf } from "@wenucraft/canvas-engine";
import type { PageCanvas, PageObject } from "../editing/editing";

/** A frame chooses what is seen in it: the hidden rest of a masked picture may lie over its neighbours, and so may the empty part of a text's box. */
export function meanWhatIsSeenWithFrame(canvas: PageCanvas): void {
  const collect = canvas.collectObjects;
  canvas.collectObjects = function (frame, options) {
    const area = new model.Rect({ ...frame, strokeWidth: 0 });
    return collect.call(this, frame, options).filter((found) => {
      const object = found as PageObject;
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
