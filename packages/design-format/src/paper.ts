import type { Size } from "./document";
import { PER_INCH } from "./print-size";

/** A sheet of paper in inches, upright. */
export interface PaperSize extends Size {
  id: string;
  label: string;
}

export const PAPER_SIZES: readonly PaperSize[] = [
  { id: "letter", label: "8.5 × 11 in (Letter)", width: 8.5, height: 11 },
  { id: "legal", label: "8.5 × 14 in (Legal)", width: 8.5, height: 14 },
  { id: "ledger", label: "11 × 17 in (Ledger)", width: 11, height: 17 },
  { id: "a4", label: "21 × 29.7 cm (A4)", width: 21 / PER_INCH.cm, height: 29.7 / PER_INCH.cm },
];

/** Where the copies of a page stand on a sheet, in inches from its top left. */
export interface SheetPlan {
  sheet: Size;
  /** One copy with its bleed, before any turn. */
  cell: Size;
  centres: { x: number; y: number }[];
  /** Every copy is turned a quarter turn. */
  rotated: boolean;
  columns: number;
  rows: number;
}

/** Inches of bleed on each side of a design that names none. */
export const USUAL_BLEED = 0.125;
/** Inches around a copy that hold its trim marks. */
export const MARK_ZONE = 0.25;

export interface SheetOptions {
  /** Inches on each side of a copy. */
  bleed?: number;
  /** Inches that the trim marks take on each side. */
  marks?: number;
  /** As many copies as fit. */
  multiple?: boolean;
}

/** Lays a page of the trimmed size `inches` on `paper`, or on a sheet of its own; null when not even one copy fits. */
export function planSheet(inches: Size, paper: Size | null, options: SheetOptions = {}): SheetPlan | null {
  const { bleed = 0, marks = 0 } = options;
  const multiple = options.multiple === true && paper !== null;
  const cell = grow(inches, bleed);
  const sheet = paper ? { width: paper.width, height: paper.height } : grow(cell, marks);

  const upright = copiesOn(sheet, cell, bleed, marks);
  const turned = copiesOn(sheet, turn(cell), bleed, marks);
  const rotated = upright.count === 0 || (multiple && turned.count > upright.count);
  const most = rotated ? turned : upright;
  if (most.count === 0) return null;

  const { columns, rows } = multiple ? most : { columns: 1, rows: 1 };
  const footprint = rotated ? turn(cell) : cell;
  const xs = spread(sheet.width, footprint.width, columns);
  const ys = spread(sheet.height, footprint.height, rows);
  return { sheet, cell, centres: ys.flatMap((y) => xs.map((x) => ({ x, y }))), rotated, columns, rows };
}

function copiesOn(sheet: Size, copy: Size, bleed: number, marks: number): { count: number; columns: number; rows: number } {
  const columns = copiesAlong(sheet.width, copy.width, bleed, marks);
  const rows = copiesAlong(sheet.height, copy.height, bleed, marks);
  return { count: columns * rows, columns, rows };
}

/**
 * A single copy needs its whole margin on both sides. Several share theirs: a mark may reach into a neighbour's
 * bleed, which is cut away, but never into its artwork, and half of every mark stays free.
 */
function copiesAlong(length: number, copy: number, bleed: number, marks: number): number {
  // Sizes in inches are rounded to hundredths: an A5 page is a hair longer than an A4 sheet is wide.
  const tolerance = 0.005;
  if (!(copy > 0) || copy + 2 * marks > length + tolerance) return 0;
  const gap = Math.max(marks / 2, marks - bleed);
  return Math.max(1, Math.floor((length - gap + tolerance) / (copy + gap)));
}

/** The centres of `count` copies with even gaps between them and to both edges. */
function spread(length: number, copy: number, count: number): number[] {
  const gap = (length - count * copy) / (count + 1);
  return Array.from({ length: count }, (_, index) => gap + copy / 2 + index * (copy + gap));
}

function grow(size: Size, margin: number): Size {
  return { width: size.width + 2 * margin, height: size.height + 2 * margin };
}

function turn(size: Size): Size {
  return { width: size.height, height: size.width };
}
