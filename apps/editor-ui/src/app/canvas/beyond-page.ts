import { model } from "@wenucraft/canvas-engine";
import type { PageCanvas } from "../state/editing/editing";

const inBox = model.FabricObject.prototype.containsPoint;

/**
 * Beside the page there is the selected element alone: by its handles, or anywhere within its frame, it can be pulled back.
 * Answers whether the pointer meets it there.
 */
export function reachBeyondPage(canvas: PageCanvas): (event: MouseEvent) => boolean {
  const meetsActive = (event: MouseEvent) => {
    const active = canvas.getActiveObject();
    // By its box: a pattern contains every point, since its tiles may be anywhere.
    return Boolean(active && (active.findControl(canvas.getViewportPoint(event)) || inBox.call(active, canvas.getScenePoint(event))));
  };
  const { findTarget } = canvas;
  canvas.findTarget = (event) => {
    if (!(event instanceof MouseEvent) || isOnPage(canvas, event)) return findTarget.call(canvas, event);
    const target = meetsActive(event) ? canvas.getActiveObject() : undefined;
    // Of several, the one that is hit.
    const { target: currentTarget } = canvas.searchPossibleTargets(canvas.getActiveObjects(), canvas.getScenePoint(event));
    return { target, currentTarget, subTargets: [], currentSubTargets: [] };
  };
  return meetsActive;
}

/** Hands an event that happened beside the page on to the canvas, which listens on its own element. */
export const handOn = (event: MouseEvent, canvas: PageCanvas) => canvas.upperCanvasEl.dispatchEvent(new MouseEvent(event.type, event));

function isOnPage(canvas: PageCanvas, { clientX, clientY }: MouseEvent): boolean {
  const { left, top, right, bottom } = canvas.wrapperEl.getBoundingClientRect();
  return clientX >= left && clientX < right && clientY >= top && clientY < bottom;
}
