import { Canvas, type FabricObject, type Point, TextPath } from "../model";
import type { Hook } from "../util/install-once";
import { isPattern } from "./patterns/pattern";

/** What stands outside its own box is hit there too: a pattern's tiles, the letters on a path. */
export const HitBeyondBoxHook: Hook = {
  hook() {
    const canvas = Canvas.prototype as unknown as { _pointIsInObjectSelectionArea(object: FabricObject, point: Point): boolean };
    const isInBox = canvas._pointIsInObjectSelectionArea;
    canvas._pointIsInObjectSelectionArea = function (object, point) {
      return isPattern(object) || object instanceof TextPath ? object.containsPoint(point) : isInBox.call(this, object, point);
    };
  },
};
