import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { finenessOf } from "./fineness";
import { type Reading, partsOn } from "./reading";
import { type Tile, tileOf } from "./tile";

/** What an element is painted with, if that is a pattern. */
export function patternOn(kind: "fill" | "stroke", element: SVGGraphicsElement, reading: Reading, painted: () => PageObject[]): PageObject[] {
  const tile = tileOf(element, kind);
  return tile ? painted().flatMap((outline) => tiled(tile, kind, outline, element, reading)) : [];
}

/** A picture that shows the tiles where the outline is painted. */
export function tiled(tile: Tile, kind: "fill" | "stroke", outline: PageObject, element: SVGGraphicsElement, reading: Reading): PageObject[] {
  const fineness = finenessOf(outline.getBoundingRect(), tile.content.querySelector("image") !== null, reading);
  const toParts = reading.place(element).multiply(tile.frame);
  const drawing = drawn(tile, element, toParts, fineness, reading);
  if (!drawing) return [];
  outline.objectCaching = false;
  const canvas = outline.toCanvasElement({ multiplier: fineness, enableRetinaScaling: false });
  if (!canvas.width || !canvas.height) return [];
  const ctx = canvas.getContext("2d")!;
  const tiles = ctx.createPattern(drawing, "repeat")!;
  const middle = outline.getCenterPoint();
  tiles.setTransform(new DOMMatrix().translate(canvas.width / 2, canvas.height / 2).scale(fineness).translate(-middle.x, -middle.y).multiply(toParts).scale(1 / drawing.width, 1 / drawing.height));
  ctx.globalCompositeOperation = "source-in";
  ctx.fillStyle = tiles;
  ctx.resetTransform();
  ctx.fillRect(0, 0, canvas.width, canvas.height);
  const picture = new model.FabricImage(canvas, { strokeWidth: 0, scaleX: 1 / fineness, scaleY: 1 / fineness, opacity: Number(getComputedStyle(element)[`${kind}Opacity`]) });
  picture.setPositionByOrigin(middle, "center", "center");
  picture.setCoords();
  return [picture];
}

/** On a map, hundreds of places share a pattern: its tile is drawn once. */
function drawn({ content, toFrame }: Tile, element: SVGGraphicsElement, { a, b, c, d }: DOMMatrix, fineness: number, reading: Reading): HTMLCanvasElement | null {
  // Whole pixels, or seams would show.
  const [width, height] = [Math.hypot(a, b), Math.hypot(c, d)].map((side) => Math.min(2000, Math.ceil(side * fineness))) as [number, number];
  const look = [content.id, toFrame, width, height].join();
  const known = reading.tiles.get(look);
  if (known) return known;
  const parts = partsOn(element, content, toFrame, { ...reading, place: () => new DOMMatrix().scale(width, height) });
  if (parts.length === 0) return null;
  const page = new model.StaticCanvas(undefined, { width, height, enableRetinaScaling: false, renderOnAddRemove: false });
  page.add(...parts);
  page.renderAll();
  reading.tiles.set(look, page.getElement());
  return page.getElement();
}
