import { BaseFabricObject, type FabricObject, FabricText, Group, Point, util } from "../model";
import { isText } from "../util/kinds";
import { withMembers } from "./with-members";

/** Elements are drawn on bitmaps of their own first, which would blur small letters. With these, the page looks as if there were none. */
export function sharpenBitmaps(): void {
  layOnWholePixels();
  refineTurnedBitmaps();
  castShadowsToScale();
  drawTextsDirectly();
}

/** Drawn with its element's own fraction of a pixel, a bitmap falls onto whole ones of the page. */
function layOnWholePixels() {
  const { _updateCacheCanvas: update } = BaseFabricObject.prototype;
  BaseFabricObject.prototype._updateCacheCanvas = function () {
    const isCleared = update.call(this);
    const { _cacheCanvas: bitmap, _cacheContext: ctx, zoomX = 1, zoomY = 1 } = this;
    if (!bitmap || !ctx || isRepeated(this as FabricObject) || (mayBeBlurred(this as FabricObject) && !isCleared)) return isCleared;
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

/** Askew, letters fall between pixels wherever the bitmap lies that they need: more of its own make up for it. */
function refineTurnedBitmaps() {
  for (const { prototype } of [FabricText, Group] as { prototype: FabricObject }[]) {
    const { getTotalObjectScaling: measure } = prototype;
    prototype.getTotalObjectScaling = function () {
      const isFiner = isAskew(this) && !isInFilm(this) && withMembers([this]).some(isText);
      return measure.call(this).scalarMultiply(isFiner ? 1.5 : 1);
    };
  }
}

/** The object model counts a shadow in pixels of the page. The bitmap of a group may have more of them, or fewer. */
function castShadowsToScale() {
  const { _setShadow: cast, getTotalObjectScaling: measure } = BaseFabricObject.prototype;
  BaseFabricObject.prototype._setShadow = function (ctx) {
    cast.call(this, ctx);
    if (!this.shadow) return;
    const { a, b, c, d } = ctx.getTransform();
    const { x, y } = measure.call(this);
    const finer = Math.sqrt(Math.abs((a * d - b * c) / (x * y)));
    if (Math.abs(finer - 1) < 1e-3) return;
    ctx.shadowBlur *= finer;
    ctx.shadowOffsetX *= finer;
    ctx.shadowOffsetY *= finer;
  };
}

function drawTextsDirectly() {
  for (const { prototype } of [FabricText, Group] as { prototype: FabricObject }[]) {
    const { shouldCache } = prototype;
    prototype.shouldCache = function () {
      this.ownCaching = shouldCache.call(this) && (needsBitmap(this) || !isBlurredByBitmap(this));
      return this.ownCaching;
    };
  }
}

/** From near, it would lack pixels. A turned text is drawn in a tenth of the time without one, too; the shapes beside it in a group aren't. */
const isBlurredByBitmap = (object: FabricObject): boolean =>
  (isText(object) && isAskew(object)) || (object._limitCacheSize(object._getCacheCanvasDimensions()).capped === true && withMembers([object]).some(isText));

/** To be faded, blended or to cast a shadow as a whole. */
const needsBitmap = (object: FabricObject): boolean =>
  object.needsItsOwnCache() || object.getObjectOpacity() < 1 || Boolean(object.shadow) || withMembers([object]).some(looksDifferentInBitmap);

/** Within a group's bitmap, members blend with each other only, and each of their parts fades and casts its shadow by itself. */
const looksDifferentInBitmap = (member: FabricObject): boolean =>
  (member.globalCompositeOperation || "source-over") !== "source-over" ||
  (member.opacity < 1 && (member instanceof Group || member.hasStroke())) ||
  (member instanceof Group && Boolean(member.shadow));

/** Whether a kept bitmap may lie between the page's pixels: nobody sees small letters on what is dragged, on what enters a film, or in the drawing by which the pointer finds an element. */
export const mayBeBlurred = (object: FabricObject, ctx?: CanvasRenderingContext2D): boolean =>
  isInFilm(object) || Boolean(object.canvas?._currentTransform) || isRepeated(object) || (ctx !== undefined && ctx === object.canvas?.["pixelFindContext"]);

/** All tiles of a pattern share one, and most lie between pixels. A mask of the page shows each another part of itself. */
const isRepeated = ({ type, clipPath }: FabricObject): boolean => type.endsWith("Pattern") && !clipPath?.absolutePositioned;

const isAskew = (object: FabricObject): boolean => !isWhole(object.getTotalAngle() / 90);

/** There, letters have to look the same before and after they have landed. */
const isInFilm = ({ canvas }: FabricObject): boolean => Boolean(canvas?.isFilm);

/** But for what can't be seen. */
export const isWhole = (pixels: number): boolean => Math.abs(pixels - Math.round(pixels)) < 1e-3;
