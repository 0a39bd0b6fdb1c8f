import type { SelectionSummary } from "../../../state/canvas-bridge";
import { joined } from "../../joined";
import { BLEND_MODES } from "./blend-modes";

export const blendSummary = ({ opacity, blend: { op, download } }: SelectionSummary) =>
  joined(
    opacity < 1 && `${Math.round(opacity * 100)}% opacity`,
    op !== "source-over" && (BLEND_MODES.find((mode) => mode.op === op)?.label ?? op),
    download !== null && "cut out in download",
  );
