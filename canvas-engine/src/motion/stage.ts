import { areaOn } from "../canvas/layered-bitmap";
import { stylePasses } from "../canvas/layered-style";
import { isPattern } from "../lib/patterns/pattern";
import { type FabricObject, StaticCanvas } from "../model";
import { isBlended } from "../objects/is-blended";
import { withMembers } from "../objects/with-members";
import { canvasOf, layPaperBeneath } from "../util/surface";
import { withProps } from "../util/with-props";

/** Of an object that is fading in. */
export interface Fade {
  /** What it has in the end. */
  opacity: number;
  /** The same for a shape and the photos that fill it. */
  with: object;
}

/** A canvas that holds every page of a design, and draws what is on at the moment. */
export class Stage extends StaticCanvas {
  override isFilm = true;
  /** To the last pixel, whatever the film's size. */
  override backgroundVpt = false;
  declare private shown?: FabricObject[];
  declare private fades?: Map<FabricObject, Fade>;
  declare private surface?: ReturnType<typeof canvasOf>;

  show(objects: FabricObject[], fades = new Map<FabricObject, Fade>()): void {
    this.shown = objects;
    this.fades = fades;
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

  /** Half there, a card would show the shadow beneath it, and a photo the shape that it fills: they fade in as one picture. */
  override _renderObjects(ctx: CanvasRenderingContext2D, objects: FabricObject[]): void {
    for (let left = objects; left.length > 0; ) {
      const fade = this.fades?.get(left[0]);
      const next = left.findIndex((object) => this.fades?.get(object)?.with !== fade?.with);
      const run = next < 0 ? left : left.slice(0, next);
      left = left.slice(run.length);
      if (fade && !run.some(isBlended) && (run.length > 1 || hasLayers(run[0]))) this.drawTogether(ctx, run, run[0].opacity / fade.opacity);
      else super._renderObjects(ctx, run);
    }
  }

  private drawTogether(ctx: CanvasRenderingContext2D, objects: FabricObject[], share: number): void {
    const { a, b, c, d, e, f } = ctx.getTransform();
    const { left, top, ...size } = areaOf(objects, ctx);
    const [surface, onto] = (this.surface ??= canvasOf(1, 1));
    // This empties it, too.
    Object.assign(surface, size);
    onto.setTransform(a, b, c, d, e - left, f - top);
    for (const object of objects) withProps(object, { opacity: this.fades!.get(object)!.opacity }, () => object.render(onto));
    ctx.save();
    ctx.resetTransform();
    ctx.globalAlpha = share;
    ctx.drawImage(surface, left, top);
    ctx.restore();
  }
}

/** Members of a group are drawn one by one if any casts a shadow. */
const hasLayers = (object: FabricObject): boolean => withMembers([object]).some((member) => Boolean(member.shadow) || stylePasses(member).length > 0);

/** The part of the canvas that they can reach: several may fade in at once, and surfaces as large as the film would take long. */
function areaOf(objects: FabricObject[], ctx: CanvasRenderingContext2D) {
  const { width, height } = ctx.canvas;
  // The tiles of a pattern are everywhere.
  const areas = objects.map((object) => (isPattern(object) ? { left: 0, top: 0, width, height } : areaOn(ctx, object)));
  const left = Math.max(0, Math.floor(Math.min(...areas.map((area) => area.left))));
  const top = Math.max(0, Math.floor(Math.min(...areas.map((area) => area.top))));
  const right = Math.min(width, Math.max(...areas.map((area) => area.left + area.width)));
  const bottom = Math.min(height, Math.max(...areas.map((area) => area.top + area.height)));
  return { left, top, width: Math.ceil(Math.max(1, right - left)), height: Math.ceil(Math.max(1, bottom - top)) };
}
