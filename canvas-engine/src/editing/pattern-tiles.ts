import { isPattern } from "../lib/patterns/pattern";
import type { Canvas } from "../model";

/** Lays the tiles of the selected patterns anew once a scaling or a turn has finished. */
export function layTilesOfSelection(canvas: Canvas) {
  const patterns = canvas.getActiveObjects().filter(isPattern);
  if (patterns.length === 0) return;
  for (const pattern of patterns) pattern.reCreateObjects();
  canvas.requestRenderAll();
}
