/*
 * Words the selection's mask as one short line, which is empty while nothing is filled or clipped.
 */
import type { SelectionSummary } from "../../../state/canvas-bridge";
import { joined } from "../../joined";

export function maskSummary({ mask }: SelectionSummary): string {
  if (mask?.role === "mask") return mask.filled ? joined(`Filled with ${mask.filled.name}`, mask.inverted && "inverted") : "";
  return mask?.clippedTo ? `Clipped to ${mask.clippedTo.name}` : "";
}
