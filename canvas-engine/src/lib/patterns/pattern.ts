import type { FabricObject } from "../../model";
import type { Box, Spacing } from "./lattice";

/** What a pattern stores beside what its object stores. */
export interface PatternSettings extends Spacing {
  /** Kept for the designs that hold it; tiles turn with the object's own angle. */
  imagePatternAngle: number;
  /** A rectangle that stands for the tile's box in some designs; patterns may share one by its id. */
  imagePatternRect: FabricObject | null;
  /** What is to be written as SVG, if that is less than the page. */
  seenArea?: Box;
}

/**
 * What a pattern can do beside what its object can. It is drawn wherever its lattice puts a tile, so there are
 * no tiles to move or to build: only pattern rectangles have to be told of a change.
 */
export interface PatternOperations {
  /** Where pattern rectangles stand beside an object that is about to change. */
  beforeUpdateMinions(target?: FabricObject): void;
  /** Brings them along once it has changed. */
  updateMinions(target?: FabricObject): void;
  /** The spacing has changed. */
  setCoordsObjects(source?: FabricObject): void;
  /** The pattern's size or turn has settled. */
  reCreateObjects(source?: FabricObject): void;
}

export type Pattern = FabricObject & PatternSettings & PatternOperations;

/** Patterns are known by what they can do. */
export const isPattern = (object: FabricObject): object is Pattern => "reCreateObjects" in object;

/** The height to the width of an element's tile, or of the one that it would have. */
export function proportionOf(object: FabricObject): number {
  const tile = (isPattern(object) && object.imagePatternRect) || object;
  return (tile.height * tile.scaleY) / (tile.width * tile.scaleX) || 1;
}
