import { canvasOf, model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { finenessOf } from "./fineness";
import { placeBy } from "./place";
import { type Reading, partsOn } from "./reading";
import { type Tile, tileOf } from "./tile";
import { overlap } from "./within";

/** What an element is painted with, if that is a pattern. */
export function patternOn(kind: "fill" | "stroke", element: SVGGraphicsElement, reading: Reading, painted: () => PageObject[]): PageObject[] {
  const tile = tileOf(element, kind);
  return tile ? painted().flatMap((outline) => tiled(tile, kind, outline, element, reading)) : [];
}

/** A picture that shows the tiles where the outline is painted. */
export function tiled(tile: Tile, kind: "fill" | "stroke", outline: PageObject, element: SVGGraphicsElement, reading: Reading): PageObject[] {
  const whole = outline.getBoundingRect();
  // Some backgrounds are far larger than their drawing.
  const box = (reading.frame && overlap(whole, reading.frame)) ?? whole;
  const { pixels } = reading.left;
  const fineness = finenessOf(box, tile.content.querySelector("image[*|href]") !== null, reading);
  const toParts = reading.place(element).multiply(tile.frame);
  const drawing = drawn(tile, element, toParts, fineness, reading);
  // Whole pixels from the drawing's corner, or edges that lie there would be soft.
  const [left, top] = [box.left, box.top].map((side) => Math.floor(side * fineness)) as [number, number];
  const [width, height] = [Math.ceil((box.left + box.width) * fineness) - left, Math.ceil((box.top + box.height) * fineness) - top];
  if (!drawing || !width || !height) {
    reading.left.pixels = pixels;
    return [];
  }
  const [canvas, ctx] = canvasOf(width, height);
  const toPixels = new DOMMatrix().translate(-left, -top).scale(fineness);
  ctx.setTransform(toPixels);
  outline.objectCaching = false;
  outline.render(ctx);
  const tiles = ctx.createPattern(drawing, "repeat")!;
  tiles.setTransform(toPixels.multiply(toParts).scale(1 / drawing.width, 1 / drawing.height));
  ctx.globalCompositeOperation = "source-in";
  ctx.fillStyle = tiles;
  ctx.resetTransform();
  ctx.fillRect(0, 0, width, height);
  const picture = new model.FabricImage(canvas, { strokeWidth: 0, opacity: Number(getComputedStyle(element)[`${kind}Opacity`]) });
  placeBy(picture, toPixels.inverse().translate(width / 2, height / 2));
  return [picture];
}

/** On a map, hundreds of places share a pattern: its tile is drawn once. */
function drawn({ content, toFrame }: Tile, element: SVGGraphicsElement, { a, b, c, d }: DOMMatrix, fineness: number, reading: Reading): HTMLCanvasElement | null {
  // Whole pixels, or seams would show.
  const [width, height] = [Math.hypot(a, b), Math.hypot(c, d)].map((side) => Math.min(2000, Math.ceil(side * fineness))) as [number, number];
  const look = [content.id, toFrame, width, height].join();
  const known = reading.tiles.get(look);
  if (known) return known;
  const parts = partsOn(element, content, toFrame, { ...reading, frame: null, place: () => new DOMMatrix().scale(width, height) });
  if (parts.length === 0) return null;
  const page = new model.StaticCanvas(undefined, { width, height, enableRetinaScaling: false, renderOnAddRemove: false });
  page.add(...parts);
  page.renderAll();
  reading.tiles.set(look, page.getElement());
  return page.getElement();
}
