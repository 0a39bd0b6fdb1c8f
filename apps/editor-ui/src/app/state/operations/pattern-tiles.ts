import type { PageObject } from "../editing/editing";

/** A pattern's tiles follow it only when they are told before and after a move. */
interface Tiles {
  beforeUpdateMinions?(target: PageObject): void;
  updateMinions?(target: PageObject): void;
}

export const asPattern = (object: PageObject) => object as PageObject & Tiles;
