import type { Size } from "@wenucraft/design-format";
import type { PagePoint } from "../state/canvas-bridge";

/** So that several pictures dropped at once don't hide each other. */
const STEP = 24;

/** Where the nth of the pictures dropped at a point has its middle: each a step further, none beside the page or on another. */
export function dropPlace(at: PagePoint, page: Size, n: number): PagePoint {
  const across = placesAlong(page.width, at.x);
  const down = placesAlong(page.height, at.y);
  const column = n % across.length;
  // They begin again a step below the first.
  const round = Math.floor(n / across.length);
  return { x: across[column]!, y: down[(column + round) % down.length]! };
}

function placesAlong(side: number, dropped: number): number[] {
  const first = Math.min(Math.max(dropped, 0), side);
  const isAtEnd = first + STEP > side;
  const room = isAtEnd ? first : side - first;
  return Array.from({ length: Math.floor(room / STEP) + 1 }, (_, step) => first + (isAtEnd ? -STEP : STEP) * step);
}
