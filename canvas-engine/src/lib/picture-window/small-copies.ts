import { type FabricImage, isOnBoard } from "../../model";
import { isSvgUrl } from "../../util/kinds";
import { keepBitmaps } from "../../util/kept-bitmaps";
import { shrunk } from "../../util/surface";
import { pixelsShown, sourceSize } from "./picture-window";

/** In pixels. Smaller pictures are unpacked so fast that nobody notices. */
const LARGE = 4e6;

/** The longer side, at most, of the copy from which smaller ones are made. */
const LONGEST = 1200;

/** The picture that was drawn last from each copy. */
const drawn = new WeakMap<HTMLCanvasElement, FabricImage>();
const isInSight = (copy: HTMLCanvasElement) => drawn.get(copy)?.isOnScreen() ?? false;

/** These copies, with room for some eighty photos, and those made from them, for some two hundred. */
const detailed = keepBitmaps(64e6, isInSight);
const rough = keepBitmaps(48e6, isInSight);
/** Larger ones, for photos that are seen from near: some thirty. */
const near = keepBitmaps(96e6, isInSight);

/**
 * What a picture is drawn from. On the board, that is a copy of a large photo with as many pixels as are seen:
 * the browser keeps some ten photos unpacked, and a page with more of them would take seconds to draw.
 */
export function sourceFor(picture: FabricImage, ctx: CanvasRenderingContext2D): FabricImage["_element"] {
  const source = picture._element;
  if (!(source instanceof HTMLImageElement) || !isOnBoard(picture)) return source;
  const size = sourceSize(source);
  if (size.width * size.height <= LARGE) return source;
  // In halves: drawn from a copy of more than twice its size, fine patterns would turn to grain.
  const largest = 2 ** Math.floor(Math.log2(LONGEST / Math.max(size.width, size.height)));
  const scale = 2 ** Math.ceil(Math.log2(Math.max(pixelsShown(picture, size, ctx), largest / 32)));
  // A drawing is sharp at every size.
  if (scale >= 1 || isSvgUrl(picture.getSrc())) return source;
  const copy = copyOf(source, scale, largest);
  drawn.set(copy, picture);
  return copy;
}

function copyOf(photo: HTMLImageElement, scale: number, largest: number): HTMLCanvasElement {
  const keep = scale > largest ? near : scale < largest ? rough : detailed;
  return keep(`${scale} ${photo.src}`, () => shrunk(scale < largest ? copyOf(photo, 2 * scale, largest) : photo, sourceSize(photo), scale));
}
