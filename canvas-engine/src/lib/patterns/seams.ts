import { type FabricImage, type TMat2D, util } from "../../model";
import { canvasOf } from "../../util/surface";
import { spaceOf } from "./areas";
import type { Pattern } from "./pattern";

/**
 * Where two tiles touch and each covers a pixel in part, what lies below shows as a hairline. Upright tiles therefore
 * end on whole pixels, and turned ones reach half a pixel over their neighbours. Next to a gap nothing changes.
 */
export function withoutSeams(pattern: Pattern, ctx: CanvasRenderingContext2D, draw: VoidFunction): VoidFunction {
  const touches = touchesOf(pattern);
  if (!touches.includes(true)) return draw;
  const { a, b, c, d, e, f } = ctx.getTransform();
  const view: TMat2D = [a, b, c, d, e, f];
  const space = util.multiplyTransformMatrices(view, spaceOf(pattern));
  return () => {
    const tile = util.multiplyTransformMatrices(space, pattern.calcOwnMatrix());
    ctx.setTransform(...util.multiplyTransformMatrices(closed(tile, pattern, touches), view));
    draw();
    ctx.setTransform(...view);
  };
}

/** A vector file has no pixels to end on: there, tiles that touch reach half a unit over their neighbours. */
export function overlapping(pattern: Pattern): Partial<Pattern> {
  const { width, height, scaleX, scaleY } = pattern;
  const [across, down] = touchesOf(pattern);
  const { x: left, y: top } = pattern.getRelativeCenterPoint();
  const larger = (touches: boolean, scale: number, side: number) => (touches ? scale + Math.sign(scale) / side : scale);
  return { originX: "center", originY: "center", left, top, scaleX: larger(across, scaleX, width), scaleY: larger(down, scaleY, height) };
}

/** Whether tiles touch, and nobody sees that they reach over one another. Where something shows through them, dark lines would cross the page, unless they fade together. */
export function canOverlap(pattern: FabricImage & Pattern): boolean {
  const touches = touchesOf(pattern);
  if (!touches.includes(true) || pattern.globalCompositeOperation !== "source-over" || (pattern.opacity < 1 && touches.includes(false))) return false;
  const [copy, ctx] = canvasOf(16, 16);
  ctx.drawImage(pattern.getElement(), 0, 0, copy.width, copy.height);
  return ctx.getImageData(0, 0, copy.width, copy.height).data.every((value, at) => at % 4 < 3 || value === 255);
}

/** Whether each tile covers whole pixels only. */
export const endsOnPixels = (pattern: Pattern): boolean => !touchesOf(pattern).includes(false) && isNothing((pattern.getTotalAngle() / 90) % 1);

/** Across and down. */
const touchesOf = ({ imagePatternRect, imagePatternHorizontalSpacing, imagePatternVerticalSpacing }: Pattern) =>
  [imagePatternHorizontalSpacing, imagePatternVerticalSpacing].map((spacing) => !imagePatternRect && !Number(spacing)) as [boolean, boolean];

/** What a tile's place on the surface has to go through. */
function closed(tile: TMat2D, { width, height }: Pattern, [across, down]: [boolean, boolean]): TMat2D {
  const [a, b, c, d, x, y] = tile;
  const isUpright = isNothing(b) && isNothing(c);
  if (isUpright || (isNothing(a) && isNothing(d))) {
    const [horizontal, vertical] = isUpright ? [across && width * a, down && height * d] : [down && height * c, across && width * b];
    const [scaleX, left] = toWholePixels(x, horizontal);
    const [scaleY, top] = toWholePixels(y, vertical);
    return [scaleX, 0, 0, scaleY, left, top];
  }
  const larger = (touches: boolean, length: number) => (touches && length > 1 ? 1 + 1 / length : 1);
  const grown: TMat2D = [larger(across, width * Math.hypot(a, b)), 0, 0, larger(down, height * Math.hypot(c, d)), 0, 0];
  return util.multiplyTransformMatrixArray([tile, grown, util.invertTransform(tile)]);
}

const isNothing = (share: number) => Math.abs(share) < 1e-6;

/** The scale and the shift that bring both ends of a side onto whole pixels. */
function toWholePixels(middle: number, side: number | false): [number, number] {
  const length = Math.abs(Number(side));
  // Neighbours reckon their common edge each in its own way, and have to round it alike.
  const [start, end] = [-length / 2, length / 2].map((edge) => Math.round(middle + edge + 0.001)) as [number, number];
  if (end <= start) return [1, 0];
  const scale = (end - start) / length;
  return [scale, (start + end) / 2 - scale * middle];
}
