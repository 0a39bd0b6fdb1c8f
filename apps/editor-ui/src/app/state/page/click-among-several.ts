import { model } from "@wenucraft/canvas-engine";
import type { PageCanvas } from "../editing/editing";

/** A click chooses what it hits: the object model would keep several chosen, whatever lies in the frame around them. */
export function meanOneWithClick(canvas: PageCanvas): void {
  canvas.on("mouse:up", ({ e, target, transform }) => {
    if (!(target instanceof model.ActiveSelection) || transform?.action !== "drag" || transform.actionPerformed || e.shiftKey) return;
    const { currentTarget } = canvas.findTarget(e);
    if (currentTarget?.selectable) canvas.setActiveObject(currentTarget, e);
    else canvas.discardActiveObject(e);
    canvas.requestRenderAll();
  });
}
