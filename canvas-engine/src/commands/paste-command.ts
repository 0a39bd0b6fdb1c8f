import { ActiveSelection, reviveObject, type Canvas, type ElementRecord, type FabricObject, type XY } from "../model";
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
    return { x: this.copied.left + STEP, y: this.copied.top + STEP };
  }

  async execute(): Promise<true> {
    const { canvas, copied } = this;
    const { x: left, y: top } = this.place();
    const copy = await reviveObject(copied.toObject() as ElementRecord);
    canvas.discardActiveObject();
    copy.set({ left, top, evented: true });
    const copies = copy instanceof ActiveSelection ? copy.getObjects() : [copy];
    const origin = origins.get(copied) ?? { x: copied.left, y: copied.top };
    origins.set(copied, origin);
    renewIds(copies);
    bringCuts(copies, canvas, { x: left - origin.x, y: top - origin.y });
    canvas.add(...copies);
    copied.set({ left: copied.left + STEP, top: copied.top + STEP });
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

/** A picture that comes without its mask is cut where that stands now, or keeps its cut when no mask on this page would place it. */
function bringCuts(copies: FabricObject[], canvas: Canvas, by: XY) {
  const masks = new Map(withMembers(canvas.getObjects()).map((object) => [object.id, object]));
  for (const { clipPath } of withMembers(copies)) {
    if (!clipPath?.absolutePositioned) continue;
    const mask = masks.get(clipPath.id);
    if (mask) placeLike(mask, clipPath as FabricObject);
    else clipPath.set({ left: clipPath.left + by.x, top: clipPath.top + by.y });
  }
}
