import type { Size } from "./document";
import { isPrintUnit, PER_INCH } from "./print-size";

/** The pixels between which the editing canvas of a large design is brought. */
export const MAX_CANVAS = 1500;
export const MIN_CANVAS = 500;

/** The editing canvas for a size in `unit`: the shop's own rule, so that equal sizes get equal canvases. */
export function canvasSizeFor(width: number, height: number, unit: string, dpi: number, isVideo = false): Size {
  const toPixels = (side: number): number => (isPrintUnit(unit) ? (side / PER_INCH[unit]) * dpi : side);
  const full = { width: toPixels(width), height: toPixels(height) };
  if (isVideo) return { width: full.width / 2, height: full.height / 2 };
  if (full.width <= MAX_CANVAS && full.height <= MAX_CANVAS) return full;

  for (let divisor = 2; divisor <= 9; divisor += 1) {
    const divided = { width: full.width / divisor, height: full.height / divisor };
    const isWhole = Math.trunc(full.width) % divisor === 0 && Math.trunc(full.height) % divisor === 0;
    const isInBounds = divided.width >= MIN_CANVAS && divided.width <= MAX_CANVAS && divided.height >= MIN_CANVAS;
    if (isWhole && isInBounds) return divided;
  }
  const scale = Math.min(MIN_CANVAS / full.width, MIN_CANVAS / full.height);
  return { width: Math.round(full.width * scale), height: Math.round(full.height * scale) };
}
