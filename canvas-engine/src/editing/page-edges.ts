import type { Canvas, FabricObject } from "../model";
import { seenBox } from "../objects/seen-box";

/** Pixels of the screen, which the frame around a selected element hides. */
const HIDDEN = 2;

/** What a hand leaves a hair short of the page's edge ends there, or files would show a light line. */
export function installPageEdges(canvas: Canvas) {
  const hair = (gap: number) => (gap > 0 && gap * canvas.getZoom() <= HIDDEN ? gap : 0);
  /** How far each side is from the page's edge, where that is a hair. */
  const gapsOf = (object: FabricObject) => {
    const { left, top, width, height } = seenBox(object);
    return { left: hair(left), top: hair(top), right: hair(canvas.zun_canvas_width - left - width), bottom: hair(canvas.zun_canvas_height - top - height), width, height };
  };

  canvas.on("object:moved", ({ target, transform }) => {
    const { left, top, right, bottom } = gapsOf(target);
    // Dragged straight along an edge, it keeps its distance.
    if (target.left !== transform?.original.left) target.left += right - left;
    if (target.top !== transform?.original.top) target.top += bottom - top;
    target.setCoords();
  });

  canvas.on("object:scaled", ({ target, transform }) => {
    if (!transform || target.angle !== 0) return;
    const { action, originX, originY } = transform;
    const { left, top, right, bottom, width, height } = gapsOf(target);
    // Pulled is the side across from the one that is held.
    const wider = 1 + (originX === "left" ? right : originX === "right" ? left : 0) / width;
    const higher = 1 + (originY === "top" ? bottom : originY === "bottom" ? top : 0) / height;
    const both = Math.max(wider, higher);
    const [x, y] = action === "scale" ? [both, both] : [action === "scaleX" ? wider : 1, action === "scaleY" ? higher : 1];
    const held = target.getPositionByOrigin(originX, originY);
    target.set({ scaleX: target.scaleX * x, scaleY: target.scaleY * y });
    target.setPositionByOrigin(held, originX, originY);
    target.setCoords();
  });
}
