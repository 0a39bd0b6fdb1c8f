import { FabricImage, type FabricObject, Group } from "../../model";
import type { Hook } from "../../util/install-once";
import { strokeOutward } from "../../util/surface";
import { filterForDrawing } from "../filter-backend/as-shown";
import { contentKey } from "./content-key";
import { drawWithEffects } from "./draw-with-effects";
import { effectsOf, type PictureEffects, pictureEffects } from "./picture-effects";
import { repainted } from "./pixels";

/** Pictures and shapes draw with the gradient and the outline of their style settings. */
export const ImageEffectsHook: Hook = {
  hook() {
    extendPictures();
    extendGroups();
    makeRoomForOutlines();
  },
};

/** What is masked is drawn onto a bitmap of the object model's first, which would cut its outline off. */
function makeRoomForOutlines() {
  for (const { prototype } of [FabricImage, Group] as { prototype: FabricObject }[]) {
    const { _getCacheCanvasDimensions: measure } = prototype;
    prototype._getCacheCanvasDimensions = function () {
      const needed = measure.call(this);
      const room = 2 * strokeOutward(effectsOf(this.zunStyles)?.stroke?.width ?? 0);
      return { ...needed, width: Math.ceil(needed.width + room * needed.zoomX), height: Math.ceil(needed.height + room * needed.zoomY) };
    };
  }
}

function extendPictures() {
  const { _render, applyFilters } = FabricImage.prototype;

  FabricImage.prototype._render = function (ctx) {
    const effects = pictureEffects(this);
    if (effects) drawPictureWithEffects(this, ctx, effects);
    else _render.call(this, ctx);
  };

  FabricImage.prototype.applyFilters = function (...filters) {
    applyFilters.apply(this, filters);
    repainted(this._element);
  };
}

export function drawPictureWithEffects(picture: FabricImage, ctx: CanvasRenderingContext2D, effects: PictureEffects): void {
  filterForDrawing(picture, ctx);
  if (picture.isMoving !== true && picture.resizeFilter && picture._needsResize()) picture.applyResizeFilters();
  drawWithEffects(picture, ctx, effects, (bitmap) => picture._renderFill(bitmap), contentKey(picture));
}

function extendGroups() {
  const { drawObject, shouldCache } = Group.prototype;

  Group.prototype.drawObject = function (ctx, forClipping, context) {
    const effects = pictureEffects(this);
    if (!effects) return drawObject.call(this, ctx, forClipping, context);
    const { clipPath } = this;
    // The mask cuts the finished drawing, outline included, as it does with a picture.
    this.clipPath = undefined;
    try {
      drawWithEffects(this, ctx, effects, (bitmap) => drawObject.call(this, bitmap, forClipping, context), contentKey(this));
    } finally {
      this.clipPath = clipPath;
    }
    this._drawClipPath(ctx, clipPath, context);
  };

  // The finished bitmap is a cache already, and one of the object model's own would cut the outline off.
  Group.prototype.shouldCache = function () {
    if (!pictureEffects(this)) return shouldCache.call(this);
    this.ownCaching = true;
    return this.needsItsOwnCache();
  };
}
