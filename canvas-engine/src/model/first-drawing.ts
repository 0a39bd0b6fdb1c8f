import { type FabricObject, StaticCanvas } from "fabric";
import type { ElementRecord } from "./element-record";
import { Placeholder } from "./placeholder";

/** Objects that were never drawn, with the records that they were made from. */
const undrawn = new WeakMap<FabricObject, ElementRecord>();

export function expectDrawing<T extends FabricObject>(object: T, record: ElementRecord): T {
  undrawn.set(object, record);
  return object;
}

const { _renderObjects } = StaticCanvas.prototype;

/** A damaged element may be made without a word and fail only when it is drawn: it must not keep its page from showing. */
StaticCanvas.prototype._renderObjects = function (this: StaticCanvas, ctx: CanvasRenderingContext2D, objects: FabricObject[]) {
  for (const [index, object] of objects.entries()) {
    const record = undrawn.get(object);
    if (!record || !object.visible) continue;
    undrawn.delete(object);
    const reason = failure(object, ctx);
    if (reason === null) continue;
    console.warn(`element kept without being drawn (${record.type}):`, reason);
    objects[index] = standIn(this, object, record);
  }
  _renderObjects.call(this, ctx, objects);
};

/** Tried beside the page, since a drawing that breaks off leaves a context in disorder. Bitmaps made here are used again. */
function failure(object: FabricObject, page: CanvasRenderingContext2D): unknown {
  const ctx = document.createElement("canvas").getContext("2d")!;
  ctx.canvas.width = ctx.canvas.height = 1;
  ctx.setTransform(page.getTransform());
  try {
    object.render(ctx);
    return null;
  } catch (reason) {
    return reason ?? "unknown";
  }
}

function standIn(canvas: StaticCanvas, object: FabricObject, record: ElementRecord): Placeholder {
  const placeholder = new Placeholder(record);
  const place = canvas._objects.indexOf(object);
  if (place >= 0) canvas._objects[place] = placeholder;
  placeholder._set("canvas", canvas);
  placeholder.setCoords();
  return placeholder;
}
