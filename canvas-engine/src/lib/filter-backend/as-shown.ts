import { FabricImage } from "../../model";
import { canvasOf } from "../../util/surface";
import { ImageStroke } from "../image-stroke/image-stroke";
import { sourceSize } from "../picture-window/picture-window";
import { filteredBitmap } from "./filtered-bitmaps";

type Filter = FabricImage["filters"][number];

/** Below this side, filtering the whole picture takes no time that anybody notices. */
const SMALL = 512;

/** What these do counts in the file's own pixels: on a smaller copy they would look another way. */
const BY_PIXELS = ["Composed", "Convolute", "Noise", "Pixelate", "Resize"];

let isAsShown = false;

/** For a page that draws designs, be it for a screen or for a file: pictures are filtered when they are drawn, and only as large as they are drawn. */
export function filterAsShown(on: boolean): void {
  isAsShown = on;
}

interface Waiting {
  filters: Filter[];
  /** Of the copy that is shown; 0 before the first one. */
  scale: number;
}
const waiting = new WeakMap<FabricImage, Waiting>();

/** True when the picture is filtered later, as it is drawn. */
export function filterLater(picture: FabricImage, filters: Filter[]): boolean {
  const isLater = isAsShown && filters.length > 0 && !picture.resizeFilter && picture._originalElement instanceof HTMLImageElement;
  if (isLater) waiting.set(picture, { filters, scale: 0 });
  else waiting.delete(picture);
  return isLater;
}

/** Called before a picture's pixels are drawn. */
export const filterForDrawing = (picture: FabricImage, ctx: CanvasRenderingContext2D): void =>
  filterAt(picture, (size, filters) => scaleFor(picture, ctx, size, filters));

/** Called before the pixels of a picture are used one by one. */
export const filterWhole = (picture: FabricImage): void => filterAt(picture, () => 1);

function filterAt(picture: FabricImage, scaleOf: (size: Size, filters: Filter[]) => number): void {
  const wanted = waiting.get(picture);
  if (!wanted) return;
  const source = picture._originalElement as HTMLImageElement;
  const size = sourceSize(source);
  const scale = scaleOf(size, wanted.filters);
  if (scale <= wanted.scale) return;
  wanted.scale = scale;
  const key = JSON.stringify([source.src, scale, wanted.filters.map((filter) => filter.toObject())]);
  const bitmap = filteredBitmap(key, () => filtered(source, wanted.filters, size, scale));
  picture._element = picture._filteredEl = bitmap;
  picture["_filterScalingX"] = bitmap.width / size.width;
  picture["_filterScalingY"] = bitmap.height / size.height;
}

interface Size {
  width: number;
  height: number;
}

/** In halves, so that a zoom doesn't filter anew at every step. */
function scaleFor(picture: FabricImage, ctx: CanvasRenderingContext2D, { width, height }: Size, filters: Filter[]): number {
  if (Math.max(width, height) <= SMALL || filters.some(({ type }) => BY_PIXELS.includes(type))) return 1;
  const { a, b, c, d } = ctx.getTransform();
  const needed = Math.max(Math.hypot(a, b) * Math.max(1, picture.width / width), Math.hypot(c, d) * Math.max(1, picture.height / height));
  const least = SMALL / 2 / Math.max(width, height);
  return Math.min(1, 2 ** Math.ceil(Math.log2(Math.max(needed, least))));
}

function filtered(source: HTMLImageElement, filters: Filter[], { width, height }: Size, scale: number): HTMLCanvasElement {
  const copy = scale === 1 ? source : shrunk(source, Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale)));
  const outlines = filters.filter((filter): filter is ImageStroke => filter instanceof ImageStroke);
  const widths = outlines.map(({ strokeWidth }) => strokeWidth);
  for (const outline of outlines) outline.strokeWidth *= scale;
  try {
    const picture = new FabricImage(copy);
    picture.filters = filters;
    isAsShown = false;
    picture.applyFilters();
    return picture._element as HTMLCanvasElement;
  } finally {
    isAsShown = true;
    outlines.forEach((outline, index) => (outline.strokeWidth = widths[index]!));
  }
}

function shrunk(source: HTMLImageElement, width: number, height: number): HTMLCanvasElement {
  const [copy, ctx] = canvasOf(width, height);
  ctx.imageSmoothingQuality = "high";
  ctx.drawImage(source, 0, 0, width, height);
  return copy;
}
