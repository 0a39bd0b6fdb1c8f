import { ActiveSelection, type BaseFabricObject, Point, reviveObject, type Canvas, type ElementRecord, type FabricObject, type XY } from "../model";
import { renewIds } from "../objects/new-ids";
import { placeLike } from "../objects/place-like";
import { withMembers } from "../objects/with-members";
import { Command } from "./command";

/** How far right and down of the last one each paste lands. */
const STEP = 40;

/** Where what is on the clipboard stood when it was copied. */
const origins = new WeakMap<FabricObject, XY>();

/** Places a copy of an object beside it, and moves the object on for the next paste. */
export class PasteCommand extends Command<Promise<true>> {
  constructor(canvas: Canvas, protected readonly copied: FabricObject) {
    super(canvas);
  }

  protected place(): XY {
    return { x: this.copied.left, y: this.copied.top };
  }

  async execute(): Promise<true> {
    const { canvas, copied } = this;
    const origin = origins.get(copied) ?? { x: copied.left, y: copied.top };
    origins.set(copied, origin);
    // At once: the next paste may begin before this copy has landed.
    moveOn(copied, canvas);
    const { x: left, y: top } = this.place();
    const copy = await reviveObject(copied.toObject() as ElementRecord);
    copy.set({ left, top, evented: true });
    const copies = copy instanceof ActiveSelection ? copy.getObjects() : [copy];
    renewIds(copies);
    await bringCuts(copies, canvas, { x: left - origin.x, y: top - origin.y });
    canvas.discardActiveObject();
    canvas.add(...copies);
    canvas.setActiveObject(copy);
    // What a mask cuts out of a picture still stands where it did for the original.
    canvas.fire("zun_after_object_update", { type: "moving" });
    canvas.requestRenderAll();
    return true;
  }
}

/** Places the copy where the context menu was opened. */
export class PasteHereCommand extends PasteCommand {
  protected override place(): XY {
    return this.canvas.contextMenuPoint ?? super.place();
  }
}

/** Whether enough of it lies on the page to be found there, along one side. */
const shows = (start: number, length: number, page: number) =>
  Math.min(start + length, page) - Math.max(start, 0) >= Math.min(STEP, length / 2);

/** Beside the page nobody would see it, as when it comes from a larger one: there it begins anew by the middle. */
function moveOn(copied: FabricObject, canvas: Canvas) {
  const { zun_canvas_width: pageWidth, zun_canvas_height: pageHeight } = canvas;
  copied.set({ left: copied.left + STEP, top: copied.top + STEP });
  copied.setCoords();
  const { left, top, width, height } = copied.getBoundingRect();
  if (shows(left, width, pageWidth) && shows(top, height, pageHeight)) return;
  let middle = new Point(pageWidth / 2, pageHeight / 2).scalarAdd(STEP / 2);
  // None hides an earlier one.
  while (canvas.getObjects().some((other) => other.getCenterPoint().distanceFrom(middle) < 1)) middle = middle.scalarAdd(STEP / 4);
  copied.setPositionByOrigin(middle, "center", "center");
}

/** A picture that comes without its mask is cut as that is now, or keeps its cut when no mask on this page would place it. */
async function bringCuts(copies: FabricObject[], canvas: Canvas, by: XY) {
  const masks = new Map(withMembers(canvas.getObjects()).map((object) => [object.id, object]));
  for (const copy of withMembers(copies)) {
    const { clipPath } = copy;
    if (!clipPath?.absolutePositioned) continue;
    const mask = masks.get(clipPath.id);
    if (mask) copy.clipPath = await cutBy(mask, clipPath);
    else clipPath.set({ left: clipPath.left + by.x, top: clipPath.top + by.y });
  }
}

/** The words or the form of a mask may have changed since its picture was copied. */
async function cutBy(mask: FabricObject, { inverted, opacity, visible }: BaseFabricObject): Promise<FabricObject> {
  const cut = await reviveObject(mask.toObject() as ElementRecord);
  cut.set({ inverted, opacity, visible, absolutePositioned: true, clipPath: undefined });
  placeLike(mask, cut);
  return cut;
}
