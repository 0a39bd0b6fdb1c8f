import { type FabricObject, StaticCanvas } from "../model";
import { isBlended } from "../objects/is-blended";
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
