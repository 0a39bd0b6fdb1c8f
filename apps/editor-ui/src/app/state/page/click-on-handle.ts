import type { PageCanvas } from "../editing/editing";
import { isText } from "../editing/texts";
import { DRAG_THRESHOLD } from "./drag-threshold";

/**
 * Handles lie over what stands beside an element, such as the line above a text or the number on a photo's corner.
 * A click that pulls none means that, but not a card behind it all.
 */
export function meanWhatIsSeenUnderHandles(canvas: PageCanvas): void {
  canvas.on("mouse:up", ({ e, target, transform, scenePoint }) => {
    if (!target || !transform?.corner || transform.actionPerformed) return;
    // A word's box that can't be narrower was pulled all the same.
    if (scenePoint.distanceFrom({ x: transform.ex, y: transform.ey }) * canvas.getZoom() >= DRAG_THRESHOLD) return;
    const { currentTarget: seen } = canvas.findTarget(e);
    const chosen = canvas.getActiveObjects();
    if (!seen?.selectable || chosen.includes(seen)) return;
    const page = canvas.getObjects();
    if (!isText(seen) && !chosen.some((object) => page.indexOf(object) < page.indexOf(seen))) return;
    // The object model chooses nothing with Shift while a handle is pressed.
    target.__corner = undefined;
    if (!e.shiftKey) canvas.setActiveObject(seen, e);
    else (canvas as unknown as { handleMultiSelection(event: typeof e, target: typeof seen): void }).handleMultiSelection(e, seen);
    canvas.requestRenderAll();
  });
}
