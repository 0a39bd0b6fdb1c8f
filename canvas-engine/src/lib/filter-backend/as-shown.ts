import { FabricImage, isOnBoard, type StaticCanvas } from "../../model";
import { withMembers } from "../../objects/with-members";
import { keepBitmaps } from "../../util/kept-bitmaps";
import { keptDrawings } from "../../util/kept-drawings";
import { isSvgUrl } from "../../util/kinds";
import { shrunk } from "../../util/surface";
import { ImageStroke } from "../image-stroke/image-stroke";
import { pixelsShown, pixelsWanted, sourceSize } from "../picture-window/picture-window";
import { pictureScale } from "./picture-scale";

type Filter = FabricImage["filters"][number];

/** Below this side, filtering the whole picture takes no time that anybody notices. */
const SMALL = 512;

/** A drawing has as many pixels as it is shown with, up to this side. */
const LONGEST_DRAWING = 4096;

/** These look at hundreds of others for each pixel: without a graphics unit, a large drawing would take half a minute. */
const SLOW = ["Blur", "ImageStroke"];
const LONGEST_SLOW = 1024;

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

/** Pictures whose filters were applied, and what came of it is still there. */
const applied = keptDrawings(() => new WeakSet<FabricImage>());

/** True when the picture is filtered later, as it is drawn. */
export function filterLater(picture: FabricImage, filters: Filter[]): boolean {
  applied().add(picture);
  const isLater = isAsShown && filters.length > 0 && !picture.resizeFilter && picture._originalElement instanceof HTMLImageElement;
  if (isLater) waiting.set(picture, { filters, scale: 0 });
  else waiting.delete(picture);
  return isLater;
}

/** Called before a picture's pixels are drawn. */
export const filterForDrawing = (picture: FabricImage, ctx: CanvasRenderingContext2D): void =>
  filterAt(picture, (size, { filters, scale }) => Math.max(scale, scaleFor(picture, ctx, size, filters)));

/** Called before a picture goes into a file, which needs no more of its pixels than are printed. */
export const filterForPrint = (picture: FabricImage): void => {
  const { x, y } = picture.getObjectScaling();
  filterAt(picture, (size, { filters }) => Math.min(mostFor(picture, size, filters), pictureScale() * pixelsWanted(picture, size, x, y)));
};

function filterAt(picture: FabricImage, scaleOf: (size: Size, before: Waiting) => number): void {
  if (picture._filteredEl && !applied().has(picture)) picture.applyFilters();
  const wanted = waiting.get(picture);
  if (!wanted) return;
  const source = picture._originalElement as HTMLImageElement;
  const size = sourceSize(source);
  const scale = scaleOf(size, wanted);
  if (scale === wanted.scale) return;
  if (isOnBoard(picture)) letGoBeyondSight(picture.canvas!);
  wanted.scale = scale;
  const bitmap = filtered(source, wanted.filters, size, scale);
  picture._element = picture._filteredEl = bitmap;
  picture["_filterScalingX"] = bitmap.width / size.width;
  picture["_filterScalingY"] = bitmap.height / size.height;
}

/** Those that are looked over give their copies back: hundreds would take gigabytes. */
function letGoBeyondSight(board: StaticCanvas): void {
  for (const other of withMembers(board.getObjects())) {
    if (other instanceof FabricImage && waiting.get(other)?.scale && !other.isOnScreen()) other.applyFilters();
  }
}

interface Size {
  width: number;
  height: number;
}

/** In halves, so that a zoom doesn't filter anew at every step. */
function scaleFor(picture: FabricImage, ctx: CanvasRenderingContext2D, size: Size, filters: Filter[]): number {
  const longest = Math.max(size.width, size.height);
  const least = longest <= SMALL || countsPixels(filters) ? 1 : SMALL / 2 / longest;
  return Math.min(mostFor(picture, size, filters), 2 ** Math.ceil(Math.log2(Math.max(pixelsShown(picture, size, ctx), least))));
}

function mostFor(picture: FabricImage, { width, height }: Size, filters: Filter[]): number {
  if (!isSvgUrl(picture.getSrc()) || countsPixels(filters)) return 1;
  const longest = filters.some(({ type }) => SLOW.includes(type)) ? LONGEST_SLOW : LONGEST_DRAWING;
  return Math.max(1, longest / Math.max(width, height));
}

const countsPixels = (filters: Filter[]) => filters.some(({ type }) => BY_PIXELS.includes(type));

/** About eight photos of 12 megapixels. */
const filteredBitmap = keepBitmaps(96e6);

function filtered(source: HTMLImageElement, filters: Filter[], size: Size, scale: number): HTMLCanvasElement {
  const key = JSON.stringify([source.src, scale, filters.map((filter) => filter.toObject())]);
  return filteredBitmap(key, () => {
    if (scale === 1) return filterNow(source, filters, scale);
    if (countsPixels(filters)) return shrunk(filtered(source, filters, size, 1), size, scale);
    return filterNow(shrunk(source, size, scale), filters, scale);
  });
}

function filterNow(source: HTMLImageElement | HTMLCanvasElement, filters: Filter[], scale: number): HTMLCanvasElement {
  const outlines = filters.filter((filter): filter is ImageStroke => filter instanceof ImageStroke);
  const widths = outlines.map(({ strokeWidth }) => strokeWidth);
  for (const outline of outlines) {
    outline.strokeWidth *= scale;
    outline.isFilled = scale > 1;
  }
  try {
    const picture = new FabricImage(source);
    picture.filters = filters;
    isAsShown = false;
    picture.applyFilters();
    return picture._element as HTMLCanvasElement;
  } finally {
    isAsShown = true;
    outlines.forEach((outline, index) => (outline.strokeWidth = widths[index]!));
  }
}
