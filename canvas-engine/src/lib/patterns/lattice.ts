/** A cell of the lattice; positive rows lie above the source and positive columns to its left. */
export interface Cell {
  rowIndex: number;
  colIndex: number;
}

/** The cell of the object that is repeated. */
export const SOURCE: Cell = { rowIndex: 0, colIndex: 0 };

/** More tiles than these are drawn as a few that repeat. */
export const MOST_TILES = 10_000;

export interface Spacing {
  imagePatternHorizontalSpacing: number;
  imagePatternVerticalSpacing: number;
  imagePatternHorizontalOffset: number;
  imagePatternVerticalOffset: number;
}

export interface Size {
  width: number;
  height: number;
}

export interface Box extends Size {
  left: number;
  top: number;
}

/** Where tiles stand: in rows and columns from the source's centre, turned about it. */
export interface Lattice {
  centre: { x: number; y: number };
  /** In degrees. */
  angle: number;
  /** From one column or row to the next, and the shift of every odd row and column. */
  stepX: number;
  stepY: number;
  shiftX: number;
  shiftY: number;
}

/** The spacings and offsets are percentages of the tile; both offsets count from its width. */
export function latticeOf(centre: Lattice["centre"], angle: number, tile: Size, spacing: Spacing): Lattice {
  const percent = (side: number, share: number) => (side * (Number(share) || 0)) / 100;
  return {
    centre,
    angle,
    stepX: tile.width + percent(tile.width, spacing.imagePatternHorizontalSpacing),
    stepY: tile.height + percent(tile.height, spacing.imagePatternVerticalSpacing),
    shiftX: percent(tile.width, spacing.imagePatternHorizontalOffset),
    shiftY: percent(tile.width, spacing.imagePatternVerticalOffset),
  };
}

export function placeOf({ rowIndex, colIndex }: Cell, lattice: Lattice): { x: number; y: number } {
  const { centre, stepX, stepY, shiftX, shiftY } = lattice;
  const x = -colIndex * stepX - (rowIndex % 2 ? shiftX : 0);
  const y = -rowIndex * stepY - (colIndex % 2 ? shiftY : 0);
  const { cos, sin } = turn(lattice);
  return { x: centre.x + x * cos - y * sin, y: centre.y + x * sin + y * cos };
}

/** Without a step there is no next cell: such a lattice has only its source. */
const hasSteps = ({ stepX, stepY }: Lattice) => [stepX, stepY].every((step) => Number.isFinite(step) && step !== 0);

/**
 * The cells whose tiles touch an area, row by row; the source's own cell is always one of them.
 * Null when there are more than `most`.
 */
export function cellsTouching(area: Box, tile: Size, lattice: Lattice, most = Infinity): Cell[] | null {
  if (!hasSteps(lattice)) return [SOURCE];
  const { rows, columns } = rangeOf(area, tile, lattice);
  // An area that is turned against the lattice fills a good part of this range.
  if ((rows.last - rows.first + 1) * (columns.last - columns.first + 1) > 4 * most) return null;

  const cells: Cell[] = [];
  for (let rowIndex = rows.first; rowIndex <= rows.last; rowIndex++) {
    for (let colIndex = columns.first; colIndex <= columns.last; colIndex++) {
      const cell = { rowIndex, colIndex };
      const isSource = rowIndex === 0 && colIndex === 0;
      if (isSource || touch(boxAround(placeOf(cell, lattice), tile), area)) cells.push(cell);
    }
  }
  return cells.length > most ? null : cells;
}

/** Touching edges count. */
export const touch = (a: Box, b: Box): boolean =>
  Math.abs(a.left + a.width / 2 - b.left - b.width / 2) <= (a.width + b.width) / 2 &&
  Math.abs(a.top + a.height / 2 - b.top - b.height / 2) <= (a.height + b.height) / 2;

export const boxAround = ({ x, y }: { x: number; y: number }, { width, height }: Size): Box => ({
  left: x - width / 2,
  top: y - height / 2,
  width,
  height,
});

/** Rows and columns between which all tiles stand that may touch the area. */
function rangeOf(area: Box, tile: Size, lattice: Lattice) {
  const { centre, stepX, stepY, shiftX, shiftY } = lattice;
  const { cos, sin } = turn(lattice);
  const corners = [-0.5, 0.5].flatMap((across) =>
    [-0.5, 0.5].map((down) => {
      const x = area.left + area.width / 2 + across * (area.width + tile.width) - centre.x;
      const y = area.top + area.height / 2 + down * (area.height + tile.height) - centre.y;
      return { x: x * cos + y * sin, y: y * cos - x * sin };
    }),
  );
  return {
    rows: range(corners.map(({ y }) => y), stepY, shiftY),
    columns: range(corners.map(({ x }) => x), stepX, shiftX),
  };
}

function range(places: number[], step: number, shift: number) {
  // The source's own cell, 0, belongs to every range; rounding must not lose a tile that just touches.
  const indexes = places.flatMap((place) => [0, -place / step, -(place + shift) / step]);
  return { first: Math.ceil(Math.min(...indexes) - 1e-6) + 0, last: Math.floor(Math.max(...indexes) + 1e-6) };
}

function turn({ angle }: Lattice) {
  const radians = (angle * Math.PI) / 180;
  return { cos: Math.cos(radians), sin: Math.sin(radians) };
}
