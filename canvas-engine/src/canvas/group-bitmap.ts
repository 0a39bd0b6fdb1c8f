import { Group } from "../model";
import type { Hook } from "../util/install-once";
import { reachOf } from "./reach";

/** A group's bitmap has room for what its members show beyond their boxes, such as letters on a line. */
export const GroupBitmapHook: Hook = {
  hook() {
    const { _getCacheCanvasDimensions: measure } = Group.prototype;
    Group.prototype._getCacheCanvasDimensions = function () {
      const needed = measure.call(this);
      // A drawing has its outlines' room already, and may have hundreds of parts.
      if (this.zunElementType === "shape") return needed;
      const scale = this.getObjectScaling();
      const room = 2 * reachOf(this);
      return {
        ...needed,
        width: Math.ceil(needed.width + (room * needed.zoomX) / scale.x),
        height: Math.ceil(needed.height + (room * needed.zoomY) / scale.y),
      };
    };
  },
};
