import { type FabricObject, Group, StaticCanvas } from "../model";

/** A canvas that holds every page of a design, and draws what is on at the moment. */
export class Stage extends StaticCanvas {
  override isFilm = true;
  declare private shown?: FabricObject[];

  /** The first one is the page's colour. */
  show(objects: FabricObject[]): void {
    this.shown = objects;
    this.renderAll();
  }

  /** Also when a picture arrives late and asks to be drawn. */
  override renderAll(): void {
    this.cancelRequestedRender();
    if (this.destroyed) return;
    const shown = this.shown ?? [];
    this.renderCanvas(this.getContext(), shown);
    if (shown.length === 0 || !isSolid(shown[0]) || shown.some(isBlended)) this.layPaper();
  }

  /** What cuts out shows it, as in a picture of the page. Without a graphics unit this takes as long as all else on a page. */
  private layPaper(): void {
    const ctx = this.getContext();
    ctx.save();
    ctx.resetTransform();
    ctx.globalCompositeOperation = "destination-over";
    ctx.fillStyle = "#ffffff";
    ctx.fillRect(0, 0, ctx.canvas.width, ctx.canvas.height);
    ctx.restore();
  }
}

/** In any other form, a colour may be see-through. */
const isSolid = ({ fill }: FabricObject): boolean => /^#([\da-f]{3}){1,2}$/i.test(String(fill));

/** Also within a group: one whose members cast shadows has no bitmap of its own. */
const isBlended = (object: FabricObject): boolean =>
  (object.globalCompositeOperation || "source-over") !== "source-over" || (object instanceof Group && object.getObjects().some(isBlended));
