import type { Canvas, Point } from "../model";

/** Shift, once pressed while an object is scaled, makes the rest of the gesture scale it about its centre. */
export function installCenteredScaling(canvas: Canvas) {
  let center: Point | undefined;

  canvas.on("before:transform", ({ transform }) => {
    center = transform.target.getRelativeCenterPoint();
  });
  canvas.on("object:scaling", ({ e, transform, target }) => {
    if (!e?.shiftKey || !center || transform.originX === "center") return;
    transform.originX = "center";
    transform.originY = "center";
    target.setPositionByOrigin(center, "center", "center");
  });
}
