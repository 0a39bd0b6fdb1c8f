import { filmSize, MAX_PICTURE_SIDE, type Size } from "@wenucraft/design-format";
import type { ExportSize } from "./export-size";

export interface Resolution extends Size {
  label: string;
  /** What the export is asked for. */
  as: { dpi: number } | { scale: number } | { fullSize: true };
}

const scaled = ({ width, height }: Size, by: number): Size => ({ width: Math.round(width * by), height: Math.round(height * by) });
const inPixels = ({ width, height }: Size): string => `${width} × ${height} px`;

export function resolutionsOf({ inches, full, ...canvas }: ExportSize): Resolution[] {
  if (inches) {
    const named = { 150: "150 DPI — draft", 300: "300 DPI — print", 600: "600 DPI" };
    return Object.entries(named).map(([dpi, label]) => ({ label, as: { dpi: Number(dpi) }, ...scaled(inches, Number(dpi)) }));
  }
  const multiples = [1, 2, 3].map((scale) => {
    const size = scaled(canvas, scale);
    return { label: `${scale}× — ${size.width} px wide`, as: { scale }, ...size };
  });
  if (!full) return multiples;
  const others = multiples.filter(({ width }) => width !== full.width);
  return [...others, { label: `Full size — ${full.width} px wide`, as: { fullSize: true as const }, ...full }].sort((a, b) => a.width - b.width);
}

/** What most people want: the size that the design was made for, or else the middle one; where that can't be drawn, the next smaller. */
export function usualOf(resolutions: Resolution[]): Resolution {
  const full = resolutions.findIndex(({ as }) => "fullSize" in as);
  return resolutions.slice(0, (full < 0 ? 1 : full) + 1).findLast((size) => !isTooLarge(size)) ?? resolutions[0]!;
}

/** More than the browser can draw at once. */
const MAX_PIXELS = 2 ** 28;
const isTooLarge = ({ width, height }: Size): boolean => Math.max(width, height) > MAX_PICTURE_SIDE || width * height > MAX_PIXELS;

export const describePixels = (size: Size): string => inPixels(size) + (isTooLarge(size) ? " — too large" : "");

export const describeVideo = (canvas: Size): string => inPixels(filmSize(canvas));
