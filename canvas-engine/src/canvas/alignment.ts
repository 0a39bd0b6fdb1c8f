export type Alignment = "horizontal_center" | "vertical_center" | "center_both" | "top" | "bottom" | "left" | "right";

export interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Where along the frame a box goes, as a share of its length: 0 is the left or top edge, 1 the right or bottom one. */
const PLACES: Record<Alignment, { x?: number; y?: number }> = {
  horizontal_center: { x: 0.5 },
  vertical_center: { y: 0.5 },
  center_both: { x: 0.5, y: 0.5 },
  left: { x: 0 },
  right: { x: 1 },
  top: { y: 0 },
  bottom: { y: 1 },
};

/** How far a box has to move to stand aligned within a frame. */
export function shiftToAlign(type: string, box: Box, frame: Box): { x: number; y: number } {
  const { x, y } = PLACES[type as Alignment] ?? {};
  return {
    x: x === undefined ? 0 : frame.left - box.left + (frame.width - box.width) * x,
    y: y === undefined ? 0 : frame.top - box.top + (frame.height - box.height) * y,
  };
}
