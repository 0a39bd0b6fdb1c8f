import { Canvas, type FabricImage, type FabricObject, IText } from "../model";
import type { Hook } from "../util/install-once";
import { isBlended } from "../objects/is-blended";
import { withMembers } from "../objects/with-members";
import { keptDrawings } from "../util/kept-drawings";
import { canvasOf } from "../util/surface";

declare module "../model" {
  interface Canvas {
    /** The host is changing the selected objects step by step, as while a slider is dragged. */
    zunIsChanging?: boolean;
  }
}

/** While something is dragged, typed into or changed step by step, what stands still is drawn from bitmaps that are made once. */
export const DragLayersHook: Hook = {
  hook() {
    const { _renderObjects } = Canvas.prototype;

    Canvas.prototype._renderObjects = function (ctx, objects) {
      const isBoard = ctx === this.getContext();
      if (isBoard && isChanging(this)) {
        const changed = this.getActiveObjects();
        let drag = drags().get(this);
        // One text may be opened right after another, with no frame in between.
        if (!drag || !isSame(drag.changed, changed)) drags().set(this, (drag = new Drag(changed, withDependants(changed, objects))));
        drag.draw(ctx, objects);
      } else {
        if (isBoard) drags().delete(this);
        _renderObjects.call(this, ctx, objects);
      }
    };
  },
};

function isChanging(canvas: Canvas): boolean {
  const object = canvas.getActiveObject();
  return Boolean(canvas._currentTransform?.actionPerformed || canvas.zunIsChanging || (object instanceof IText && object.isEditing));
}

const drags = keptDrawings(() => new WeakMap<Canvas, Drag>());

/** Below this number of objects, a bitmap of the page's size costs more than it saves. */
const WORTH_A_BITMAP = 4;
const MOST_BITMAPS = 12;

type Segment = FabricObject | HTMLCanvasElement;

class Drag {
  private segments: Segment[] = [];
  private objects: FabricObject[] = [];
  private looks: unknown[][] = [];
  private view = "";

  constructor(
    readonly changed: FabricObject[],
    /** What is dragged or changed, and what was found to move with it. */
    private readonly moving: Set<FabricObject>,
  ) {}

  draw(ctx: CanvasRenderingContext2D, objects: FabricObject[]): void {
    if (!this.isUpToDate(ctx, objects)) {
      this.segments = this.makeSegments(ctx, objects);
      // Taken last: drawing an object settles its state.
      this.objects = [...objects];
      this.looks = objects.map(lookOf);
      this.view = viewOf(ctx);
    }
    for (const segment of this.segments) {
      if (segment instanceof HTMLCanvasElement) drawBitmap(ctx, segment);
      else segment.render(ctx);
    }
  }

  private isUpToDate(ctx: CanvasRenderingContext2D, objects: FabricObject[]): boolean {
    if (this.view !== viewOf(ctx) || this.objects.length !== objects.length) return false;
    let isUpToDate = true;
    objects.forEach((object, index) => {
      if (object !== this.objects[index]) isUpToDate = false;
      else if (!this.moving.has(object) && !isSame(lookOf(object), this.looks[index])) {
        this.moving.add(object);
        isUpToDate = false;
      }
    });
    return isUpToDate;
  }

  private makeSegments(ctx: CanvasRenderingContext2D, objects: FabricObject[]): Segment[] {
    const segments: Segment[] = [];
    let still: FabricObject[] = [];
    let bitmaps = 0;
    const finish = () => {
      if (still.length < WORTH_A_BITMAP || bitmaps === MOST_BITMAPS) segments.push(...still);
      else {
        segments.push(drawTogether(ctx, still));
        bitmaps += 1;
      }
      still = [];
    };
    for (const object of objects) {
      if (this.moving.has(object) || isBlended(object)) {
        finish();
        segments.push(object);
      } else still.push(object);
    }
    finish();
    return segments;
  }
}

/** With the texts that repeat them and the pictures that all of these mask, which may come to look different where they stand. */
function withDependants(changed: FabricObject[], page: FabricObject[]): Set<FabricObject> {
  const sources = new Set(withMembers(changed).flatMap((object) => object.zunGetSameTexts()));
  const ids = new Set([...sources].flatMap(({ id }) => id || []));
  return new Set([...sources, ...page.filter((object) => withMembers([object]).some(({ clipPath }) => clipPath?.id && ids.has(clipPath.id)))]);
}

function drawTogether(page: CanvasRenderingContext2D, objects: FabricObject[]): HTMLCanvasElement {
  const [bitmap, ctx] = canvasOf(page.canvas.width, page.canvas.height);
  ctx.imageSmoothingEnabled = page.imageSmoothingEnabled;
  ctx.setTransform(page.getTransform());
  for (const object of objects) object.render(ctx);
  return bitmap;
}

function drawBitmap(ctx: CanvasRenderingContext2D, bitmap: HTMLCanvasElement) {
  ctx.save();
  ctx.resetTransform();
  ctx.drawImage(bitmap, 0, 0);
  ctx.restore();
}

/** Everything by which an object that isn't dragged may come to look different meanwhile. */
function lookOf(object: FabricObject): unknown[] {
  const { opacity, visible, dirty, clipPath } = object;
  return [...placeOf(object), opacity, visible, dirty, (object as unknown as FabricImage)._element, clipPath, ...(clipPath ? placeOf(clipPath) : [])];
}

const PLACE = ["left", "top", "width", "height", "scaleX", "scaleY", "skewX", "skewY", "angle", "flipX", "flipY", "group"] as const;

const placeOf = (object: Pick<FabricObject, (typeof PLACE)[number]>) => PLACE.map((name) => object[name]);

const isSame = (a: unknown[], b: unknown[]) => a.length === b.length && a.every((value, index) => value === b[index]);

const viewOf = (ctx: CanvasRenderingContext2D) => `${ctx.canvas.width}x${ctx.canvas.height} ${ctx.getTransform()}`;
