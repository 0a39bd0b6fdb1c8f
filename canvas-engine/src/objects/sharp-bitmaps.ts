import { BaseFabricObject, Canvas, type FabricObject, FabricText, Group, Point, util } from "../model";
import { isText } from "../util/kinds";
import { withMembers } from "./with-members";

/** Elements are drawn on bitmaps of their own first, which would blur small letters. With these, the page looks as if there were none. */
export function sharpenBitmaps(): void {
  layOnWholePixels();
  drawTurnedTextsDirectly();
}

/** Drawn with its element's own fraction of a pixel, a bitmap falls onto whole ones of the page. */
function layOnWholePixels() {
  const { _updateCacheCanvas: update } = BaseFabricObject.prototype;
  BaseFabricObject.prototype._updateCacheCanvas = function () {
    const isCleared = update.call(this);
    const { _cacheCanvas: bitmap, _cacheContext: ctx, zoomX = 1, zoomY = 1 } = this;
    if (!bitmap || !ctx || (isMoving(this as FabricObject) && !isCleared && !this.dirty)) return isCleared;
    const sharpness = this.getCanvasRetinaScaling();
    const toPage = util.multiplyTransformMatrixArray([[sharpness, 0, 0, sharpness, 0, 0], this.getViewportTransform(), this.calcTransformMatrix(), [1 / zoomX, 0, 0, 1 / zoomY, 0, 0]]);
    // Mirrored or turned by a quarter, its pixels are still the page's.
    if (!toPage.slice(0, 4).every(isWhole)) return isCleared;
    const corner = new Point().transform(util.invertTransform(toPage));
    if (isWhole(this.cacheTranslationX! + corner.x) && isWhole(this.cacheTranslationY! + corner.y)) return isCleared;

    this.cacheTranslationX = Math.round(bitmap.width / 2 + corner.x) - corner.x;
    this.cacheTranslationY = Math.round(bitmap.height / 2 + corner.y) - corner.y;
    ctx.setTransform(zoomX, 0, 0, zoomY, this.cacheTranslationX, this.cacheTranslationY);
    this.dirty = true;
    return isCleared;
  };
}

/** Askew, it blurs them wherever it lies: texts that look the same without one are drawn onto the page itself, and so are groups with texts. */
function drawTurnedTextsDirectly() {
  for (const { prototype } of [FabricText, Group] as { prototype: FabricObject }[]) {
    const { shouldCache } = prototype;
    prototype.shouldCache = function () {
      this.ownCaching = shouldCache.call(this) && (isWhole(this.getTotalAngle() / 90) || needsBitmap(this) || !withMembers([this]).some(isText));
      return this.ownCaching;
    };
  }
}

/** What is faded or blended, is so as a whole. */
const needsBitmap = (object: FabricObject): boolean =>
  object.getObjectOpacity() < 1 || Boolean(object.shadow) || object.needsItsOwnCache() || withMembers([object]).some(({ globalCompositeOperation: mode }) => mode && mode !== "source-over");

/** Nobody sees small letters on what is dragged, or enters the page of a film: it keeps the bitmap that it has. */
export const isMoving = ({ canvas }: FabricObject): boolean => !(canvas instanceof Canvas) || canvas._currentTransform !== null;

/** But for what can't be seen. */
export const isWhole = (pixels: number): boolean => Math.abs(pixels - Math.round(pixels)) < 1e-3;
