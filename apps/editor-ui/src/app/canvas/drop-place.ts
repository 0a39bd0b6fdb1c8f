import type { Size } from "@wenucraft/design-format";
import type { PagePoint } from "../state/canvas-bridge";

/** So that several pictures dropped at once don't hide each other. */
const STEP = 24;

/** Where the nth of the pictures dropped at a point has its middle: each a step further, and none beside the page. */
export const dropPlace = (at: PagePoint, page: Size, n: number): PagePoint => ({ x: along(at.x, page.width, n), y: along(at.y, page.height, n) });

function along(dropped: number, side: number, n: number): number {
  const first = Math.min(Math.max(dropped, 0), side);
  const isAtEnd = first + STEP > side;
  const room = isAtEnd ? first : side - first;
  const steps = n % (Math.floor(room / STEP) + 1);
  return first + (isAtEnd ? -STEP : STEP) * steps;
}
