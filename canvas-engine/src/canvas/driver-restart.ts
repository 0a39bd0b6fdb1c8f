import { BaseFabricObject, Canvas, StaticCanvas } from "../model";
import type { Hook } from "../util/install-once";
import { keptDrawings, noteWhenEmptied } from "../util/kept-drawings";

/** Objects whose own bitmap is as they drew it. */
const drawn = keptDrawings(() => new WeakSet<BaseFabricObject>());

/** The object model knows nothing of graphics drivers that restart, and keeps bitmaps, too. */
export const DriverRestartHook: Hook = {
  hook() {
    const { renderCache } = BaseFabricObject.prototype;
    BaseFabricObject.prototype.renderCache = function (options) {
      if (!drawn().has(this)) this._removeCacheCanvas();
      renderCache.call(this, options);
      drawn().add(this);
      noteWhenEmptied(this._cacheCanvas);
    };

    const { renderCanvas } = StaticCanvas.prototype;
    StaticCanvas.prototype.renderCanvas = function (ctx, objects) {
      // For half a second nothing of it would be seen, and photos would take many times as long.
      if (!ctx.isContextLost()) renderCanvas.call(this, ctx, objects);
    };
  },
};

/** Has a canvas on a screen drawn again by itself. */
export function drawAgainAfterRestart(canvas: StaticCanvas): void {
  const setUp = () => {
    if (canvas.disposed) return;
    const { width, height } = canvas;
    canvas.setDimensions({ width, height }, { backstoreOnly: true });
    if (canvas instanceof Canvas) canvas.setTargetFindTolerance(canvas.targetFindTolerance);
  };
  const surfaces = [canvas.lowerCanvasEl, ...(canvas instanceof Canvas ? [canvas.upperCanvasEl, canvas["pixelFindCanvasEl"]] : [])];
  for (const surface of surfaces) {
    noteWhenEmptied(surface);
    // Each comes back in its own time, and has forgotten the screen's scale.
    surface.addEventListener("contextrestored", setUp);
  }
}
