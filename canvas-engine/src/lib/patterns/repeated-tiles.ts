import { mongoObjectId } from "../../util/element-id";
import { canvasOf } from "../../util/surface";
import { type Box, type Cell, cellsTouching, type Lattice, MOST_TILES, type Size, SOURCE } from "./lattice";

type Context = CanvasRenderingContext2D;

/** The part of a lattice that repeats, two rows by two columns since odd ones are shifted, and how often it stands in each direction. */
function unitOf(lattice: Lattice, tile: Size, across = 1, down = 1) {
  const upright: Lattice = { ...lattice, centre: { x: 0, y: 0 }, angle: 0 };
  const width = 2 * Math.abs(lattice.stepX) * across;
  const height = 2 * Math.abs(lattice.stepY) * down;
  // Turned against the lattice, a tile may reach as far as its diagonal.
  const reach = Math.hypot(tile.width, tile.height);
  const cells = cellsTouching({ left: 0, top: 0, width, height }, { width: reach, height: reach }, upright, MOST_TILES);
  // Nobody can tell thousands of tiles apart that lie over one another: one of them stands for all.
  return { width, height, cells: cells ?? [SOURCE], lattice: upright };
}

/** Fills an area with a bitmap of a few tiles, over and over. */
export function fillWithTiles(ctx: Context, area: Box, lattice: Lattice, tile: Size, drawTile: (ctx: Context, cell: Cell, lattice: Lattice) => void): void {
  const { a, b } = ctx.getTransform();
  const scale = Math.hypot(a, b);
  // A bitmap of a few pixels would repeat its rounding all over the area; tiles smaller than a pixel blur anyway.
  const times = (step: number) => Math.min(20, Math.ceil(64 / (2 * Math.abs(step) * scale)));
  const unit = unitOf(lattice, tile, times(lattice.stepX), times(lattice.stepY));
  const [W, H] = [unit.width, unit.height].map((side) => Math.max(1, Math.round(side * scale)));
  const [bitmap, surface] = canvasOf(W, H);
  surface.scale(W / unit.width, H / unit.height);
  for (const cell of unit.cells) drawTile(surface, cell, unit.lattice);

  const paint = ctx.createPattern(bitmap, "repeat")!;
  const { x, y } = lattice.centre;
  paint.setTransform(new DOMMatrix().translate(x, y).rotate(lattice.angle).scale(unit.width / W, unit.height / H));
  ctx.fillStyle = paint;
  ctx.fillRect(area.left, area.top, area.width, area.height);
}

/** The same as SVG, which stays as sharp as its tiles. */
export function tilesAsSvg(area: Box, lattice: Lattice, tile: Size, writeTile: (cell: Cell, lattice: Lattice) => string): string {
  const id = `tiles_${mongoObjectId()}`;
  const unit = unitOf(lattice, tile);
  const { x, y } = lattice.centre;
  const place = `patternUnits="userSpaceOnUse" width="${unit.width}" height="${unit.height}" patternTransform="translate(${x} ${y}) rotate(${lattice.angle})"`;
  const tiles = unit.cells.map((cell) => writeTile(cell, unit.lattice)).join("");
  const box = `x="${area.left}" y="${area.top}" width="${area.width}" height="${area.height}"`;
  return `<defs><pattern id="${id}" ${place}>${tiles}</pattern></defs><rect ${box} fill="url(#${id})" />\n`;
}
