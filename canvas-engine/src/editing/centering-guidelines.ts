import type { Canvas } from "../model";
import { seenBox } from "../objects/seen-box";
import { drawGuideLines, isNear, onPixel, snapTo } from "./guide-lines";

const COLOR = "rgba(255,0,241,0.5)";

/** A dragged object snaps to the centre of the page, and a line shows it. */
export function initCenteringGuidelines(canvas: Canvas) {
  let isCentered = { x: false, y: false };

  const pageCenter = () => ({ x: canvas.zun_canvas_width / 2, y: canvas.zun_canvas_height / 2 });

  canvas.on("object:moving", ({ target }) => {
    if (!canvas._currentTransform) return;
    const page = pageCenter();
    const { left, top, width, height } = seenBox(target);
    const [x, y] = [left + width / 2, top + height / 2];
    isCentered = { x: isNear(x, page.x), y: isNear(y, page.y) };
    snapTo(canvas, target, { x, y }, { x: isCentered.x ? page.x : x, y: isCentered.y ? page.y : y });
  });

  canvas.on("after:render", () => {
    const [x, y] = [onPixel(pageCenter().x), onPixel(pageCenter().y)];
    const vertical = { from: { x, y: 0 }, to: { x, y: canvas.zun_canvas_height } };
    const horizontal = { from: { x: 0, y }, to: { x: canvas.zun_canvas_width, y } };
    drawGuideLines(canvas, [...(isCentered.x ? [vertical] : []), ...(isCentered.y ? [horizontal] : [])], COLOR);
  });

  canvas.on("mouse:up", () => {
    isCentered = { x: false, y: false };
  });
}
