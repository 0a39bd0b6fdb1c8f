import { reviveObject, type ElementRecord, type FabricObject } from "../model";
import { Command } from "./command";

/** Copies what is selected, as it is now: what happens to it later doesn't reach the copy. */
export class CopyCommand extends Command<Promise<FabricObject | undefined>> {
  async execute() {
    const active = this.canvas.getActiveObject();
    return active && reviveObject(active.toObject() as ElementRecord);
  }
}
