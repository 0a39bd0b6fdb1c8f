import { type FabricObject, Group, StaticCanvas } from "../model";
import { layPaperBeneath } from "../util/surface";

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
    // Without a graphics unit, paper beneath takes as long as all else on a page: where nothing blends, it comes first.
    const isPaperLast = shown.some(isBlended);
    this.backgroundColor = isPaperLast ? "" : "#ffffff";
    this.renderCanvas(this.getContext(), shown);
    if (isPaperLast) layPaperBeneath(this.getContext());
  }
}

/** Also within a group: one whose members cast shadows has no bitmap of its own. */
const isBlended = (object: FabricObject): boolean =>
  (object.globalCompositeOperation || "source-over") !== "source-over" || (object instanceof Group && object.getObjects().some(isBlended));
