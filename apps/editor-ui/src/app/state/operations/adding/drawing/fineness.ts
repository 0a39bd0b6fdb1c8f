import type { Reading } from "./reading";

/** For each of the parts' units. */
const FINE = 20;

/** On each side of a picture. */
const MOST_PIXELS = 2000;

/** How many pixels a picture gets for each of the parts' units. One that would take more than a tenth of those that are left for the drawing is coarser. */
export function finenessOf({ width, height }: { width: number; height: number }, isPhoto: boolean, { left }: Reading): number {
  const fineness = Math.min(FINE, MOST_PIXELS / Math.max(width, height), Math.sqrt(left.pixels / 10 / (width * height)));
  left.pixels -= width * height * fineness ** 2;
  // Photos don't pack well.
  return isPhoto ? fineness / 2 : fineness;
}
