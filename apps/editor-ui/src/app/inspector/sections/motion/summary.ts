/*
 * Words the selection's animation as one short line: empty without a type, "Still" for none, else
 * its name and any custom timing.
 */
import { ELEMENT_ANIMATIONS, nameOf, TEXT_ANIMATIONS } from "../../../motion/animations";
import type { SelectionSummary } from "../../../state/canvas-bridge";
import { joined } from "../../joined";

export function motionSummary({ motion: { type, timing } }: SelectionSummary): string {
  if (!type) return "";
  if (type === "none") return "Still";
  return joined(nameOf([...TEXT_ANIMATIONS, ...ELEMENT_ANIMATIONS], type), timing !== null && "custom timing");
}
