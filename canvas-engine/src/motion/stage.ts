import { type FabricObject, Group, StaticCanvas } from "../model";

const PAPER = "#ffffff";

/** A canvas that holds every page of a design, and draws what is on at the moment. */
export class Stage extends StaticCanvas {
  override isFilm = true;
  /** To the last pixel, whatever the film's size. */
  override backgroundVpt = false;
  declare private shown?: FabricObject[];

  show(objects: FabricObject[]): void {
    this.shown = objects;
    this.renderAll();
  }

  /** Also when a picture arrives late and asks to be drawn. */
  override renderAll(): void {
    this.cancelRequestedRender();
    if (this.destroyed) return;
    const shown = this.shown ?? [];
    // Elements blend with their page, and cut into it, not into the paper.
    const isPaperLast = shown.some(isBlended);
    this.backgroundColor = isPaperLast ? "" : PAPER;
    this.renderCanvas(this.getContext(), shown);
    if (isPaperLast) this.layPaperBeneath();
  }

  /** Without a graphics unit this takes as long as all else on a page. */
  private layPaperBeneath(): void {
    const ctx = this.getContext();
    ctx.save();
    ctx.resetTransform();
    ctx.globalCompositeOperation = "destination-over";
    ctx.fillStyle = PAPER;
    ctx.fillRect(0, 0, ctx.canvas.width, ctx.canvas.height);
    ctx.restore();
  }
}

/** Also within a group: one whose members cast shadows has no bitmap of its own. */
const isBlended = (object: FabricObject): boolean =>
  (object.globalCompositeOperation || "source-over") !== "source-over" || (object instanceof Group && object.getObjects().some(isBlended));
