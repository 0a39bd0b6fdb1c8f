import { type FabricObject, StaticCanvas } from "../model";

/** A canvas that holds every page of a design, and draws what is on at the moment. */
export class Stage extends StaticCanvas {
  override isFilm = true;
  declare private shown?: FabricObject[];

  show(objects: FabricObject[]): void {
    this.shown = objects;
    this.renderAll();
  }

  /** Also when a picture arrives late and asks to be drawn. */
  override renderAll(): void {
    this.cancelRequestedRender();
    if (this.destroyed) return;
    const ctx = this.getContext();
    this.renderCanvas(ctx, this.shown ?? []);
    // What cuts out shows the paper, as in a picture of the page.
    ctx.save();
    ctx.resetTransform();
    ctx.globalCompositeOperation = "destination-over";
    ctx.fillStyle = "#ffffff";
    ctx.fillRect(0, 0, ctx.canvas.width, ctx.canvas.height);
    ctx.restore();
  }
}
