import type { Size } from "@wenucraft/design-format";

/** Between the inner end of a mark and the bleed, so that a cut beside the line shows no ink. */
const MARK_GAP = 0.0625;
const QUARTER_POINT = 0.25 / 72;

/** Eight lines round one copy that show where to cut; one user unit is an inch. */
export function trimMarks(cell: Size, zone: number, bleed: number): string {
  const w = cell.width + 2 * zone;
  const h = cell.height + 2 * zone;
  const length = zone - MARK_GAP;
  const edge = zone + bleed;
  const down = [edge, w - edge].flatMap((x) => [line(x, 0, x, length), line(x, h - length, x, h)]);
  const across = [edge, h - edge].flatMap((y) => [line(0, y, length, y), line(w - length, y, w, y)]);
  return `<svg class="marks" xmlns="http://www.w3.org/2000/svg" width="${w}in" height="${h}in" viewBox="0 0 ${w} ${h}">${[...down, ...across].join("")}</svg>`;
}

const line = (x1: number, y1: number, x2: number, y2: number) =>
  `<line x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}" stroke="#000" stroke-width="${QUARTER_POINT}"/>`;
