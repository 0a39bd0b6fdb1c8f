import type { Canvas, FabricObject } from "../model";
import { Command } from "./command";

export type OrderType = "bring_to_front" | "bring_forward" | "bring_backward" | "send_to_back";

/** Moves what is selected, or other objects, in the stacking order; they keep theirs among each other. */
export class OrderCommand extends Command<void> {
  constructor(canvas: Canvas, private readonly type: OrderType, private readonly objects = canvas.getActiveObjects()) {
    super(canvas);
  }

  execute() {
    const { canvas } = this;
    const stack = canvas.getObjects();
    const selected = [...this.objects].sort((a, b) => stack.indexOf(a) - stack.indexOf(b));
    if (selected.length === 0) return;
    if (this.type === "bring_to_front") selected.forEach((object) => canvas.bringObjectToFront(object));
    if (this.type === "send_to_back") selected.reverse().forEach((object) => canvas.sendObjectToBack(object));
    if (this.type === "bring_forward") step(canvas, selected.reverse(), 1);
    if (this.type === "bring_backward") step(canvas, selected, -1);
    canvas.requestRenderAll();
  }
}

/** Moves each object one place on, the foremost first; none passes another of them at the end of the stack. */
function step(canvas: Canvas, objects: FabricObject[], direction: 1 | -1) {
  for (const object of objects) {
    const next = canvas.item(canvas.getObjects().indexOf(object) + direction);
    if (next && !objects.includes(next)) canvas.moveObjectTo(object, canvas.getObjects().indexOf(next));
  }
}
