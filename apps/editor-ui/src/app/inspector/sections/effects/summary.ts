import type { SelectionSummary } from "../../../state/canvas-bridge";
import { joined } from "../../joined";

export const effectsSummary = ({ effects: { stroke, shadow, gradient } }: SelectionSummary): string =>
  joined(stroke?.on && "Stroke", shadow.on && "Shadow", gradient?.on && "Gradient");
