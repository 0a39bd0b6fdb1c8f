import { isPattern } from "../lib/patterns/pattern";
import type { Canvas, FabricObject } from "../model";
import { withMembers } from "../objects/with-members";

/** Brings the flow copies of the selected texts in line with them, or those of the one that was changed. */
export function updateFlowCopies(canvas: Canvas, changed: FabricObject | undefined = canvas.getActiveObject()) {
  if (!changed || isPattern(changed)) return;
  const updated = withMembers([changed]).map((object) => object.zunUpdateFlowObject());
  if (updated.includes(true)) canvas.requestRenderAll();
}
