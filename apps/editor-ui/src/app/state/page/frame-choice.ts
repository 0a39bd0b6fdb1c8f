import { isPattern, model } from "@wenucraft/canvas-engine";
import type { PageCanvas, PageObject } from "../editing/editing";

/** A frame chooses what is seen in it: the hidden rest of a masked picture may lie over its neighbours. */
export function meanWhatIsSeenWithFrame(canvas: PageCanvas): void {
  const collect = canvas.collectObjects;
  canvas.collectObjects = function (frame, options) {
    const area = new model.Rect({ ...frame, strokeWidth: 0 });
    return collect.call(this, frame, options).filter((object) => {
      // It lies all over the page, and nobody sees which of its tiles is the first.
      if (isPattern(object as PageObject)) return false;
      const mask = object.clipPath;
      if (!mask?.absolutePositioned || mask.inverted) return true;
      // It was moved along with the mask that a person sees.
      mask.setCoords();
      return mask.intersectsWithObject(area);
    });
  };
}
