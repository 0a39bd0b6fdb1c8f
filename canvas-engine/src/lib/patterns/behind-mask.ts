import { ActiveSelection, BaseFabricObject, type FabricObject, FabricText, type TSVGReviver, util } from "../../model";
import { swingOf } from "../../objects/letter-swing";
import { withMembers } from "../../objects/with-members";
import { mongoObjectId } from "../../util/element-id";
import { canvasOf } from "../../util/surface";
import { withProps } from "../../util/with-props";
import type { Box } from "./lattice";
import type { Pattern } from "./pattern";

/** The shape on the page that cuts all tiles alike, if there is one. */
export const pageMaskOf = ({ clipPath, group }: Pattern): FabricObject | undefined =>
  clipPath?.absolutePositioned && (!group || group instanceof ActiveSelection) ? (clipPath as FabricObject) : undefined;

/** Cuts all tiles at once. Cut one by one, each ends between pixels, and lines show where they touch. */
export function renderBehind(mask: FabricObject, pattern: Pattern, ctx: CanvasRenderingContext2D): void {
  const { left, top, width, height } = seenThrough(mask, ctx);
  if (width < 1 || height < 1) return;
  const [tiles, surface] = canvasOf(width, height);
  const { a: zoomX, d: zoomY, e, f } = ctx.getTransform();
  const [cacheTranslationX, cacheTranslationY] = [e - left, f - top];
  surface.setTransform(zoomX, 0, 0, zoomY, cacheTranslationX, cacheTranslationY);
  const plain: Partial<Pattern> = { clipPath: undefined, opacity: 1, shadow: null, globalCompositeOperation: "source-over" };
  withProps(pattern, plain, () => pattern.render(surface));
  // As the page's corner would be cut: the pattern's own place doesn't count.
  const corner = new BaseFabricObject({ strokeWidth: 0 });
  corner._drawClipPath(surface, mask, { parentClipPaths: [], width, height, zoomX, zoomY, cacheTranslationX, cacheTranslationY });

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
  const tiles = withProps(pattern, { clipPath: undefined, seenArea: boxOf(mask) }, () => pattern.toSVG(reviver));
  return `<clipPath id="${id}">\n${mask.toClipPathSVG(reviver)}</clipPath>\n<g clip-path="url(#${id})">\n${tiles}</g>\n`;
}

/** The pixels in which something may be seen: a surface as large as a poster takes a lot of memory. */
function seenThrough(mask: FabricObject, ctx: CanvasRenderingContext2D) {
  const { width, height } = ctx.canvas;
  if (mask.inverted) return { left: 0, top: 0, width, height };
  const { a, d, e, f } = ctx.getTransform();
  const box = boxOf(mask);
  const [left, top] = [Math.max(0, Math.floor(box.left * a + e)), Math.max(0, Math.floor(box.top * d + f))];
  const [right, bottom] = [Math.ceil((box.left + box.width) * a + e), Math.ceil((box.top + box.height) * d + f)];
  return { left, top, width: Math.min(width, right) - left, height: Math.min(height, bottom) - top };
}

/** With letters that swing out of their text's box. */
function boxOf(mask: FabricObject): Box {
  const { left, top, width, height } = util.makeBoundingBoxFromPoints(Object.values(mask.calcACoords()));
  const swings = withMembers([mask]).flatMap((part) => (part instanceof FabricText ? swingOf(part).multiply(part.getObjectScaling()) : []));
  const reach = Math.max(0, ...swings.flatMap(({ x, y }) => [x, y]));
  return { left: left - reach, top: top - reach, width: width + 2 * reach, height: height + 2 * reach };
}
