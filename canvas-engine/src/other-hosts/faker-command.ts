import { FabricText, type Canvas } from "../model";
import { Command } from "../commands/command";

/** Gives the selected text another content, and a box that fits it. */
export class FakerCommand extends Command<void> {
  constructor(canvas: Canvas, private readonly text: string) {
    super(canvas);
  }

  execute() {
    const active = this.canvas.getActiveObject() as FabricText | undefined;
    if (!active) return;
    const { fontFamily, fontSize, textAlign, charSpacing } = active;
    const line = new FabricText(this.text, { fontFamily, fontSize, textAlign, charSpacing });
    active.set({ text: this.text, width: line.width + 5 });
    this.canvas.requestRenderAll();
  }
}
