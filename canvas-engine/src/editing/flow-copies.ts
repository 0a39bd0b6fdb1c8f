import { isPattern } from "../lib/patterns/pattern";
import type { Canvas } from "../model";
import { activeWithMembers } from "./active-with-members";

/** Brings the flow copies of the selected texts in line with them. */
export function updateFlowCopies(canvas: Canvas) {
  const [active, ...members] = activeWithMembers(canvas);
  if (!active || isPattern(active)) return;
  const updated = [active, ...members].map((object) => object.zunUpdateFlowObject());
  if (updated.includes(true)) canvas.requestRenderAll();
}
