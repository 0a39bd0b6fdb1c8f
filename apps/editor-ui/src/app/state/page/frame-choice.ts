import { model } from "@wenucraft/canvas-engine";
import type { PageCanvas } from "../editing/editing";
import { seenWithin } from "./hidden-rest";

/** A frame chooses what is seen in it: the hidden rest of a masked picture may lie over its neighbours. */
export function meanWhatIsSeenWithFrame(canvas: PageCanvas): void {
  const collect = canvas.collectObjects;
  canvas.collectObjects = function (frame, options) {
    const area = new model.Rect({ ...frame, strokeWidth: 0 });
    return collect.call(this, frame, options).filter((object) => seenWithin(object)?.intersectsWithObject(area) ?? true);
  };
}
