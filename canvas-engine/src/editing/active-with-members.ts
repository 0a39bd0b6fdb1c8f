import { Group, type Canvas, type FabricObject } from "../model";

/** The active object with what it holds: the members of a selection or a group. */
export function activeWithMembers(canvas: Canvas): FabricObject[] {
  const active = canvas.getActiveObject();
  if (!active) return [];
  return active instanceof Group ? [active, ...active.getObjects()] : [active];
}
