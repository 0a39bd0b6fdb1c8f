import { model } from "@wenucraft/canvas-engine";
import type { PageCanvas, PageObject } from "../editing/editing";
import { isText } from "../editing/texts";
import { DRAG_THRESHOLD } from "./drag-threshold";

/** A click chooses what is seen there: the object model would keep several chosen, whatever lies in the frame around them, and what has a handle there. */
export function meanWhatIsSeenWithClick(canvas: PageCanvas): void {
  canvas.on("mouse:up", ({ e, target, transform, scenePoint }) => {
    if (!target || !transform || transform.actionPerformed) return;
    // A word's box that can't be narrower was pulled all the same.
    if (scenePoint.distanceFrom({ x: transform.ex, y: transform.ey }) * canvas.getZoom() >= DRAG_THRESHOLD) return;
    if (transform.corner) return chooseUnderHandle(canvas, e);
    if (!(target instanceof model.ActiveSelection) || e.shiftKey) return;
    const { currentTarget: seen } = canvas.findTarget(e);
    if (seen?.selectable) canvas.setActiveObject(seen, e);
    else canvas.discardActiveObject(e);
    canvas.requestRenderAll();
  });
}

/**
 * Handles lie over what stands beside an element, such as the line above a text or the number on a photo's corner.
 * A click that pulls none means that, but not a card behind it all.
 */
export function chooseUnderHandle(canvas: PageCanvas, event: Parameters<PageCanvas["findTarget"]>[0]): void {
  const { currentTarget: seen } = canvas.findTarget(event);
  const active = canvas.getActiveObject();
  if (!active || !seen?.selectable || seen === active) return;
  const page = canvas.getObjects();
  const chosen = canvas.getActiveObjects();
  // The dot that turns stands beside its element: a short line above a heading lies there by itself.
  const isMeant = active.__corner === "mtr" || isAllAround(canvas.getScenePoint(event), seen);
  const liesOnChosen = isMeant && chosen.some((object) => page.indexOf(object) < page.indexOf(seen));
  if (!liesOnChosen && !isText(seen) && !chosen.includes(seen)) return;
  // The object model chooses nothing with Shift while a handle is pressed.
  active.__corner = undefined;
  if (!event.shiftKey) canvas.setActiveObject(seen, event);
  else (canvas as unknown as { handleMultiSelection(event: MouseEvent, target: typeof seen): void }).handleMultiSelection(event as MouseEvent, seen);
  canvas.requestRenderAll();
}

/** In a grid of photos, the next one merely begins under a handle. */
function isAllAround({ x, y }: model.Point, object: PageObject): boolean {
  const reach = object.cornerSize / 2 / object.canvas!.getZoom();
  return [-reach, reach].every((right) => [-reach, reach].every((down) => object.containsPoint(new model.Point(x + right, y + down))));
}
