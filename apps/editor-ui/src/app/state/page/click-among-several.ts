import type { PageCanvas } from "../editing/editing";

/** A click chooses what it hits: the object model would keep several chosen, or a masked picture, whatever lies in the frame around them. */
export function meanOneWithClick(canvas: PageCanvas): void {
  canvas.on("mouse:up", ({ e, target, transform }) => {
    const { currentTarget } = canvas.findTarget(e);
    if (target === currentTarget || transform?.action !== "drag" || transform.actionPerformed || e.shiftKey) return;
    if (currentTarget?.selectable) canvas.setActiveObject(currentTarget, e);
    else canvas.discardActiveObject(e);
    canvas.requestRenderAll();
  });
}
