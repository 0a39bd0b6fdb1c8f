import { type Alignment, shiftToAlign } from "../canvas/alignment";
import type { Canvas } from "../model";
import { seenBox } from "../objects/seen-box";
import { Command } from "./command";

export type AlignType = Alignment;

/** Moves what is selected, as one turned box, to an edge or the middle of the page. */
export class AlignToPageCommand extends Command<void> {
  constructor(canvas: Canvas, private readonly type: AlignType) {
    super(canvas);
  }

  execute() {
    const { canvas, type } = this;
    const active = canvas.getActiveObject();
    if (!active) return;
    const page = { left: 0, top: 0, width: canvas.zun_canvas_width, height: canvas.zun_canvas_height };
    const { x, y } = shiftToAlign(type, seenBox(active), page);
    active.set({ left: active.left + x, top: active.top + y });
    active.setCoords();
    canvas.fire("zun_object_moving", {});
    canvas.requestRenderAll();
  }
}
