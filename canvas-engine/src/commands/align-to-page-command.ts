import type { Canvas } from "../model";
import { Command } from "./command";

export type AlignType = "horizontal_center" | "vertical_center" | "center_both" | "top" | "bottom" | "left" | "right";

/** Moves what is selected, as one turned box, to an edge or the middle of the page. */
export class AlignToPageCommand extends Command<void> {
  constructor(canvas: Canvas, private readonly type: AlignType) {
    super(canvas);
  }

  execute() {
    const { canvas, type } = this;
    const active = canvas.getActiveObject();
    if (!active) return;
    active.setCoords();
    const box = active.getBoundingRect();
    const right = canvas.zun_canvas_width - box.width;
    const bottom = canvas.zun_canvas_height - box.height;
    const isCentered = type === "center_both";

    let { left, top } = box;
    if (type === "left") left = 0;
    if (type === "right") left = right;
    if (type === "top") top = 0;
    if (type === "bottom") top = bottom;
    if (type === "horizontal_center" || isCentered) left = right / 2;
    if (type === "vertical_center" || isCentered) top = bottom / 2;

    active.set({ left: active.left + left - box.left, top: active.top + top - box.top });
    active.setCoords();
    canvas.fire("zun_object_moving", {});
    canvas.requestRenderAll();
  }
}
