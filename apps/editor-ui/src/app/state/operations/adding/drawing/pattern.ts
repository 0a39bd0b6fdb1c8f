import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { type Reading, partsOn } from "./reading";
import { type Tile, tileOf, tilesOn } from "./tile";
import { tiled } from "./tiled";
import { within } from "./within";

/** In letters, as a page is stored. */
const MOST = 2_000_000;
const PART = 800;

const SHAPES = "path, rect, circle, ellipse, polygon, polyline";

/** As shapes, tiles stay sharp and can be recoloured, but thousands would slow every step and every save down. */
export function hasFewTiles(drawing: SVGSVGElement): boolean {
  let letters = 0;
  for (const shape of drawing.querySelectorAll<SVGGraphicsElement>(SHAPES)) {
    const tile = tileOf(shape, "fill");
    const count = tile ? tilesOn(shape, tile).count : 0;
    if (count > 1) letters += count * (PART * tile!.content.querySelectorAll("*").length + tile!.content.innerHTML.length);
    if (letters > MOST) return false;
  }
  return true;
}

/** The pattern that fills a shape, as far as it lies within the outline. */
export function patternIn(outline: () => PageObject, element: SVGGraphicsElement, reading: Reading): PageObject[] {
  const tile = tileOf(element, "fill");
  if (!tile) return [];
  const { columns, rows, count } = tilesOn(element, tile);
  // In another pattern or a mask, they would be repeated once more.
  const areShapes = count === 1 || (reading.open.length === 0 && reading.hasFewTiles && isWhole(tile, element, reading));
  if (!areShapes) return tiled(tile, "fill", outline(), element, reading);
  const parts = Array.from({ length: count }, (_, at) => tile.frame.translate(columns.first + (at % columns.length), rows.first + Math.floor(at / columns.length)))
    .flatMap((place) => partsOn(element, tile.content, place.multiply(tile.toFrame), reading));
  const { fillOpacity } = getComputedStyle(element);
  if (fillOpacity === "1" || parts.length === 0) return within(outline(), parts);
  return within(outline(), [new model.Group(parts, { opacity: Number(fillOpacity) })]);
}

/** Whether nothing is cut at a tile's edges. */
const isWhole = ({ content, toFrame }: Tile, element: SVGGraphicsElement, reading: Reading): boolean =>
  partsOn(element, content, toFrame, { ...reading, place: () => new DOMMatrix() }).every((part) => {
    const { left, top, width, height } = part.getBoundingRect();
    return Math.min(left, top) > -0.01 && Math.max(left + width, top + height) < 1.01;
  });
