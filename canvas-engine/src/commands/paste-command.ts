import { ActiveSelection, reviveObject, type Canvas, type ElementRecord, type FabricObject, type XY } from "../model";
import { mongoObjectId } from "../util/element-id";
import { Command } from "./command";

/** How far right and down of the last one each paste lands. */
const STEP = 40;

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
    copy.set({ id: mongoObjectId(), left, top, evented: true });
    if (copy instanceof ActiveSelection) addMembers(canvas, copy);
    else canvas.add(copy);
    copied.set({ id: mongoObjectId(), left: copied.left + STEP, top: copied.top + STEP });
    canvas.setActiveObject(copy);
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

function addMembers(canvas: Canvas, selection: ActiveSelection) {
  selection.canvas = canvas;
  const members = selection.getObjects();
  const newIds = new Map(members.map(({ id }) => [id, mongoObjectId()]));
  for (const member of members) {
    // What followed or was masked by another member belongs to that one's copy.
    const leader = newIds.get(member.zunFlowObjectId);
    const mask = newIds.get(member.clipPath?.id);
    if (leader) member.zunFlowObjectId = leader;
    if (mask) member.clipPath!.id = mask;
    member.id = newIds.get(member.id);
    canvas.add(member);
  }
  selection.setCoords();
}
