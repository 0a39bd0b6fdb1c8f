import type { SelectionSummary } from "../../../state/canvas-bridge";
import { joined } from "../../joined";

export const effectsSummary = ({ effects: { strokes, shadows, gradient } }: SelectionSummary): string =>
  joined(isAnyOn(strokes) && "Stroke", isAnyOn(shadows) && "Shadow", gradient?.on && "Gradient");

const isAnyOn = (layers: { enabled: boolean }[]) => layers.some(({ enabled }) => enabled);
