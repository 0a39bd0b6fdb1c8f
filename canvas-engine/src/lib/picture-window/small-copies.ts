import { type FabricImage, isOnBoard } from "../../model";
import { isSvgUrl } from "../../util/kinds";
import { keepBitmaps } from "../../util/kept-bitmaps";
import { shrunk } from "../../util/surface";
import { pixelsShown, sourceSize } from "./picture-window";

/** In pixels. Smaller pictures are unpacked so fast that nobody notices. */
const LARGE = 4e6;

/** The longer side of a copy, at most: of photos that are drawn larger, few fit into a window. */
const LONGEST = 1200;

/** The most detailed copy of each photo, and those that were made from it. They have room for some forty and some two hundred photos. */
const detailed = keepBitmaps(32e6);
const rough = keepBitmaps(48e6);

/** What each photo on a page is drawn from, however many there are. */
const drawn = new WeakMap<HTMLImageElement, { scale: number; copy: HTMLCanvasElement }>();

/**
 * What a picture is drawn from. On the board, that is a copy of a large photo with as many pixels as are seen:
 * the browser keeps some ten photos unpacked, and the others would take seconds whenever the page is zoomed or turned.
 */
export function sourceFor(picture: FabricImage, ctx: CanvasRenderingContext2D): FabricImage["_element"] {
  const source = picture._element;
  if (!(source instanceof HTMLImageElement) || !isOnBoard(picture)) return source;
  const size = sourceSize(source);
  if (size.width * size.height <= LARGE) return source;
  // In halves, as the browser shrinks a photo itself: it looks the same.
  const largest = 2 ** Math.floor(Math.log2(LONGEST / Math.max(size.width, size.height)));
  const scale = 2 ** Math.ceil(Math.log2(Math.max(pixelsShown(picture, size, ctx), largest / 32)));
  if (scale > largest) return source;
  const before = drawn.get(source);
  if (before?.scale === scale) return before.copy;
  // A drawing is sharp at every size.
  if (isSvgUrl(picture.getSrc())) return source;
  const copy = copyOf(source, scale, largest);
  drawn.set(source, { scale, copy });
  return copy;
}

function copyOf(photo: HTMLImageElement, scale: number, largest: number): HTMLCanvasElement {
  const key = `${scale} ${photo.src}`;
  if (scale === largest) return detailed(key, () => shrunk(photo, sourceSize(photo), scale));
  return rough(key, () => shrunk(copyOf(photo, 2 * scale, largest), sourceSize(photo), scale));
}
