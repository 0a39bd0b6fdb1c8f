import { ActiveSelection, type FabricObject, type TMat2D, type TSVGReviver, util } from "../../model";
import { mongoObjectId } from "../../util/element-id";
import { canvasOf } from "../../util/surface";
import { withProps } from "../../util/with-props";
import type { Pattern } from "./pattern";

/** The shape on the page that cuts all tiles alike, if there is one. */
export const pageMaskOf = ({ clipPath, group }: Pattern): FabricObject | undefined =>
  clipPath?.absolutePositioned && (!group || group instanceof ActiveSelection) ? (clipPath as FabricObject) : undefined;

/** Cuts all tiles at once. Cut one by one, each ends between pixels, and lines show where they touch. */
export function renderBehind(mask: FabricObject, pattern: Pattern, ctx: CanvasRenderingContext2D): void {
  const { left, top, width, height } = seenThrough(mask, ctx);
  if (width < 1 || height < 1) return;
  const view = new DOMMatrix().translate(-left, -top).multiply(ctx.getTransform());
  const [tiles, surface] = canvasOf(width, height);
  surface.setTransform(view);
  const plain: Partial<Pattern> = { clipPath: undefined, opacity: 1, shadow: null, globalCompositeOperation: "source-over" };
  withProps(pattern, plain, () => pattern.render(surface));

  const [shape, outline] = canvasOf(width, height);
  outline.setTransform(view);
  mask._transformDone = true;
  mask.transform(outline);
  const { a: zoomX, d: zoomY, e: cacheTranslationX, f: cacheTranslationY } = view;
  mask.drawObject(outline, true, { parentClipPaths: [mask], width, height, zoomX, zoomY, cacheTranslationX, cacheTranslationY });
  surface.resetTransform();
  surface.globalCompositeOperation = mask.inverted ? "destination-out" : "destination-in";
  surface.drawImage(shape, 0, 0);

  ctx.save();
  pattern._setupCompositeOperation(ctx);
  pattern.transform(ctx);
  pattern._setOpacity(ctx);
  pattern._setShadow(ctx);
  ctx.resetTransform();
  ctx.drawImage(tiles, left, top);
  ctx.restore();
}

/** The same as SVG, with the tiles that are seen. */
export function svgBehind(mask: FabricObject, pattern: Pattern, reviver?: TSVGReviver): string {
  const id = `CLIPPATH_${mongoObjectId()}`;
  const seenArea = util.makeBoundingBoxFromPoints(Object.values(mask.calcACoords()));
  const tiles = withProps(pattern, { clipPath: undefined, seenArea }, () => pattern.toSVG(reviver));
  mask.clipPathId = id;
  return `<clipPath id="${id}">\n${mask.toClipPathSVG(reviver)}</clipPath>\n<g clip-path="url(#${id})">\n${tiles}</g>\n`;
}

/** The pixels in which something may be seen: a surface as large as a poster takes a lot of memory. */
function seenThrough(mask: FabricObject, ctx: CanvasRenderingContext2D) {
  const { width, height } = ctx.canvas;
  if (mask.inverted) return { left: 0, top: 0, width, height };
  const { a, b, c, d, e, f } = ctx.getTransform();
  const view: TMat2D = [a, b, c, d, e, f];
  const box = util.makeBoundingBoxFromPoints(Object.values(mask.calcACoords()).map((corner) => corner.transform(view)));
  const [left, top] = [Math.max(0, Math.floor(box.left)), Math.max(0, Math.floor(box.top))];
  return { left, top, width: Math.min(width, Math.ceil(box.left + box.width)) - left, height: Math.min(height, Math.ceil(box.top + box.height)) - top };
}
