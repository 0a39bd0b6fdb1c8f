import type { FabricObject } from "../../model";
import { isWhole } from "../../objects/sharp-bitmaps";
import { canvasOf, MAX_SIDE } from "../../util/surface";
import { isPattern } from "../patterns/pattern";
import { endsOnPixels } from "../patterns/seams";

type Context = CanvasRenderingContext2D;

/** A bitmap of an element. `place` leads from the element's own space, which begins at its middle, to the bitmap's pixels. */
export interface PlacedBitmap {
  canvas: HTMLCanvasElement;
  place: DOMMatrix;
}

/** Leads to the pixels that an element's bitmap is to have: the page's own, or it would be blurred there. `reach` is what it shows beyond its box. */
export function pixelsFor(object: FabricObject, ctx: Context, reach: number): DOMMatrix {
  const view = ctx.getTransform();
  const isTooLarge = Math.max(...sizeOn(view, object.width + 2 * reach, object.height + 2 * reach)) > MAX_SIDE;
  return isPattern(object) || isTooLarge ? ownPixels(object, reach) : view;
}

/** The same wherever the element lies, as all tiles of a pattern share a bitmap. */
function ownPixels(object: FabricObject, reach: number): DOMMatrix {
  const { width, height } = object;
  const { x, y } = object.getTotalObjectScaling();
  // Between the page's pixels, more of its own make up for them.
  const finer = isPattern(object) && !endsOnPixels(object) ? 1.5 : 1;
  const most = MAX_SIDE / (Math.max(width, height) + 2 * reach);
  // The box is filled to its edges, or light lines would show where tiles touch.
  const [W, H] = [Math.round(width * Math.min(finer * x, most)) || 1, Math.round(height * Math.min(finer * y, most)) || 1];
  return new DOMMatrix([W / width, 0, 0, H / height, W / 2, H / 2]);
}

/** With room for all that touches a pixel. */
export function newBitmap(object: FabricObject, pixels: DOMMatrix, reach: number): PlacedBitmap {
  const [across, down] = sizeOn(pixels, object.width + 2 * reach, object.height + 2 * reach);
  const [left, W] = wholePixels(pixels.e, across);
  const [top, H] = wholePixels(pixels.f, down);
  const [canvas] = canvasOf(W, H);
  return { canvas, place: new DOMMatrix().translate(-left, -top).multiply(pixels) };
}

/** Whether the bitmap has as many pixels as are needed. What is squeezed in one direction, as it enters a film, keeps its own. */
export function isAsLarge({ place }: PlacedBitmap, pixels: DOMMatrix): boolean {
  const [a, b, c, d] = between(place, pixels);
  return Math.abs(Math.max(Math.hypot(a, b), Math.hypot(c, d)) - 1) < 1e-3;
}

/** Whether each pixel of the bitmap falls onto one of these. */
export function isOnPixels({ place }: PlacedBitmap, pixels: DOMMatrix): boolean {
  const [a, b, c, d, x, y] = between(place, pixels);
  return [a, b, c, d].join() === "1,0,0,1" && isWhole(x) && isWhole(y);
}

/** Draws it where the context would draw its element. */
export function lay({ canvas, place }: PlacedBitmap, ctx: Context): void {
  ctx.save();
  ctx.setTransform(...between(place, ctx.getTransform()));
  ctx.drawImage(canvas, 0, 0);
  ctx.restore();
}

/** Rounded: the browser would blur a bitmap that is turned or stretched by next to nothing. */
function between(place: DOMMatrix, pixels: DOMMatrix): [number, number, number, number, number, number] {
  const { a, b, c, d, e, f } = pixels.multiply(place.inverse());
  return [a, b, c, d, e, f].map((value) => Math.round(value * 1e6) / 1e6) as ReturnType<typeof between>;
}

/** The size of the upright box around a box of the element's. */
const sizeOn = ({ a, b, c, d }: DOMMatrix, width: number, height: number) => [Math.abs(a) * width + Math.abs(c) * height, Math.abs(b) * width + Math.abs(d) * height] as const;

/** The first pixel that a length around a middle touches, and how many more it does. */
function wholePixels(middle: number, length: number): [number, number] {
  const [start, end] = [Math.floor(middle - length / 2 + 1e-3), Math.ceil(middle + length / 2 - 1e-3)];
  return [start, Math.max(1, end - start)];
}
