import type { PageCanvas } from "../editing/editing";

/** Screen pixels that a press has to travel before it is a drag. */
export const DRAG_THRESHOLD = 3;

/** A click with an unsteady hand moves nothing, and on an empty place it draws no frame: that would choose whatever reaches around the place. */
export function holdBackSmallDrags(canvas: PageCanvas): void {
  const transform = canvas._transformObject;
  const collect = canvas.collectObjects;
  let pressedAt: { x: number; y: number } | null = null;
  let dragging = false;

  canvas.on("mouse:down", ({ e }) => {
    pressedAt = screenPoint(e);
    dragging = false;
  });
  canvas.on("mouse:up", () => {
    pressedAt = null;
    dragging = false;
  });
  canvas._transformObject = function (event) {
    dragging ||= hasTravelled(pressedAt, screenPoint(event));
    if (dragging) transform.call(this, event);
  };
  canvas.collectObjects = function (frame, options) {
    return Math.max(frame.width, frame.height) * this.getZoom() < DRAG_THRESHOLD ? [] : collect.call(this, frame, options);
  };
}

/** What can't be measured is never held back. */
function hasTravelled(from: { x: number; y: number } | null, to: { x: number; y: number } | null): boolean {
  if (!from || !to) return true;
  return Math.max(Math.abs(to.x - from.x), Math.abs(to.y - from.y)) >= DRAG_THRESHOLD;
}

/** Events that were fired by code have no pointer. */
function screenPoint(event?: Parameters<PageCanvas["_transformObject"]>[0]): { x: number; y: number } | null {
  if (!event) return null;
  const touch = "touches" in event ? (event.touches[0] ?? event.changedTouches[0]) : event;
  return touch ? { x: touch.clientX, y: touch.clientY } : null;
}
