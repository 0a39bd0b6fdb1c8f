import { Canvas, Point, util, type FabricObject } from "../model";
import type { Hook } from "../util/install-once";

export const IsTargetTransparentHook: Hook = {
  hook() {
    const drawnAlone = Canvas.prototype.isTargetTransparent;

    Canvas.prototype.isTargetTransparent = function (target, x, y) {
      // While a graphics driver restarts, nothing can be drawn to look at.
      if (this["pixelFindContext"].isContextLost()) return false;
      const isActive = target === this.getActiveObject();
      if (isActive && isNearHandle(target, x, y, this.targetFindTolerance)) return false;
      if (isActive || !hasFreshBitmap(target)) return drawnAlone.call(this, target, x, y);

      const spot = pixelInBitmap(target, new Point(x, y));
      return util.isTransparent(target._cacheContext, spot.x, spot.y, this.targetFindTolerance * this.getRetinaScaling());
    };
  },
};

type Cached = FabricObject &
  Required<Pick<FabricObject, "zoomX" | "zoomY" | "cacheTranslationX" | "cacheTranslationY">> & {
    _cacheContext: CanvasRenderingContext2D;
  };

/** A text pattern's own bitmap lacks its tiles. */
const hasFreshBitmap = (target: FabricObject): target is Cached =>
  !!target._cacheContext && !target.dirty && target.type !== "textboxPattern";

function pixelInBitmap(target: Cached, viewportPoint: Point): Point {
  const toTarget = util.invertTransform(
    util.multiplyTransformMatrices(target.getViewportTransform(), target.calcTransformMatrix()),
  );
  const { x, y } = viewportPoint.transform(toTarget);
  return new Point(
    Math.max(0, Math.round(x * target.zoomX + target.cacheTranslationX)),
    Math.max(0, Math.round(y * target.zoomY + target.cacheTranslationY)),
  );
}

/** The handles of the selected object count as its ink. */
function isNearHandle(target: FabricObject, x: number, y: number, tolerance: number): boolean {
  const reach = tolerance + target.cornerSize / 2;
  return (
    target.hasControls &&
    Object.entries(target.oCoords).some(
      ([name, handle]) =>
        target.isControlVisible(name) && Math.abs(handle.x - x) <= reach && Math.abs(handle.y - y) <= reach,
    )
  );
}
