import { type FabricImage, isOnBoard } from "../../model";
import { isSvgUrl } from "../../util/kinds";
import { keepBitmaps } from "../../util/kept-bitmaps";
import { keptDrawings } from "../../util/kept-drawings";
import { shrunk } from "../../util/surface";
import { pixelsShown, sourceSize } from "./picture-window";

/** In pixels. Smaller pictures are unpacked so fast that nobody notices. */
const LARGE = 4e6;

/** The longer side, at most, of a copy that outlasts its page: undo and turning back make pictures anew. */
const LONGEST = 1200;

/** The most detailed of these, with room for some forty photos, and those made from them, for some two hundred. */
const detailed = keepBitmaps(32e6);
const rough = keepBitmaps(48e6);

/** What each photo on a page has been drawn from, by scale: however many there are, none is unpacked for each drawing. */
const drawn = keptDrawings(() => new WeakMap<HTMLImageElement, Map<number, HTMLCanvasElement>>());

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
  const copies = drawn().get(source) ?? new Map<number, HTMLCanvasElement>();
  const known = copies.get(scale);
  if (known) return known;
  // A drawing is sharp at every size.
  if (scale >= 1 || isSvgUrl(picture.getSrc())) return source;
  const copy = copyOf(source, scale, largest);
  drawn().set(source, copies.set(scale, copy));
  return copy;
}

function copyOf(photo: HTMLImageElement, scale: number, largest: number): HTMLCanvasElement {
  const make = () => shrunk(scale < largest ? copyOf(photo, 2 * scale, largest) : photo, sourceSize(photo), scale);
  if (scale > largest) return make();
  return (scale < largest ? rough : detailed)(`${scale} ${photo.src}`, make);
}
