import type { Canvas } from "../model";
import { Copy, Cut, Delete, Duplicate, Paste } from "./clipboard-actions";
import { Invoker } from "./invoker";

/** The clipboard's commands on what is selected. */
export class ElementCommands {
  protected readonly invoker = new Invoker();

  copy(canvas: Canvas): void {
    void new Copy(canvas, this.invoker).execute();
  }

  cut(canvas: Canvas): void {
    void new Cut(canvas, this.invoker).execute();
  }

  /** Settles when the copy is on the canvas and announced. */
  paste(canvas: Canvas): Promise<void> {
    return new Paste(canvas, this.invoker).execute();
  }

  duplicate(canvas: Canvas): Promise<void> {
    return new Duplicate(canvas, this.invoker).execute();
  }

  delete(canvas: Canvas): void {
    void new Delete(canvas, this.invoker).execute();
  }
}
