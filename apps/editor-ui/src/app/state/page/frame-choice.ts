import { isPattern, model } from "@wenucraft/canvas-engine";
import type { PageCanvas, PageObject } from "../editing/editing";

/** A frame chooses what is seen in it: the hidden rest of a masked picture may lie over its neighbours. */
export function meanWhatIsSeenWithFrame(canvas: PageCanvas): void {
  const collect = canvas.collectObjects;
  canvas.collectObjects = function (frame, options) {
    const area = new model.Rect({ ...frame, strokeWidth: 0 });
    const [start, , end] = area.getCoords();
    return collect.call(this, frame, options).filter((object) => {
      // By its own box: its tiles may lie all over the page.
      if (isPattern(object as PageObject)) return object.intersectsWithRect(start, end) || object.isContainedWithinRect(start, end);
      const mask = object.clipPath;
      if (!mask?.absolutePositioned || mask.inverted) return true;
      // It was moved along with the mask that a person sees.
      mask.setCoords();
      return mask.intersectsWithObject(area);
    });
  };
}
