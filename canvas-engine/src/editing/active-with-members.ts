import type { Canvas, FabricObject } from "../model";
import { withMembers } from "../objects/with-members";

/** The active object with what it holds: the members of a selection or a group, at every depth. */
export function activeWithMembers(canvas: Canvas): FabricObject[] {
  const active = canvas.getActiveObject();
  return active ? withMembers([active]) : [];
}
