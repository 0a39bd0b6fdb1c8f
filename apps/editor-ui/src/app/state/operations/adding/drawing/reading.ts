import type { PageObject } from "../../../editing/editing";
import { boxOf, isOfBox, onScreen } from "./place";
import type { Box } from "./within";

/** How the elements of a drawing are read. */
export interface Reading {
  /** The pictures inside the drawing, by their sources. */
  pictures: ReadonlyMap<string, HTMLImageElement>;
  /** Where an element's own units lie among the parts. */
  place(element: Element): DOMMatrix;
  /** What the drawing's own frame shows of the parts, if it has one. */
  frame: Box | null;
  /** Of what cuts something else, only the outline counts. */
  isClip?: boolean;
  /** The clip paths, masks and patterns that are being read, from the outermost. */
  open: readonly Element[];
  /**
   * How much more may be laid on elements. Masks within masks multiply: to read a short file may take hours, though the browser
   * draws it at once. Photos count in the letters that a page stores them as, and what is drawn for the drawing in its pixels.
   */
  left: { parts: number; letters: number; pixels: number };
  /** What designs can't show, in words for the person. */
  missing: Set<string>;
  /** Whether the tiles of patterns stay shapes. */
  hasFewTiles: boolean;
  /** The patterns' tiles that are drawn already, by their looks. */
  tiles: Map<string, HTMLCanvasElement>;
  partsIn(container: Element, reading: Reading): PageObject[];
}

/** What a clip path, a mask or a pattern lays on an element: `ground` is where its content's units lie among the element's own. */
export function partsOn(element: SVGGraphicsElement, source: Element, ground: DOMMatrix, reading: Reading): PageObject[] {
  // One that holds itself isn't drawn.
  if (reading.open.includes(source)) return [];
  reading.left.parts -= source.querySelectorAll("*").length;
  if (reading.left.parts < 0) throw new Error("the drawing repeats too much");
  const place = reading.place(element).multiply(ground).multiply(onScreen(source.parentElement!).inverse());
  return reading.partsIn(source, { ...reading, open: [...reading.open, source], place: (part) => place.multiply(onScreen(part)) });
}

export const groundOf = (element: SVGGraphicsElement, units: SVGAnimatedEnumeration): DOMMatrix => (isOfBox(units) ? boxOf(element) : new DOMMatrix());
