import type { Canvas } from "../model";
import { Command } from "../commands/command";

/** Turns what is selected to an angle, about its centre. */
export class RotateCommand extends Command<void> {
  constructor(canvas: Canvas, private readonly degrees: number) {
    super(canvas);
  }

  execute() {
    const active = this.canvas.getActiveObject();
    if (!active) return;
    active.rotate(this.degrees);
    active.setCoords();
    this.canvas.requestRenderAll();
  }
}
