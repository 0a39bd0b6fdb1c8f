/*
 * Rebuilds a saved group: its members are loaded on a separate canvas through the thumbnail code,
 * gathered into one object, given the saved box and placed as the selected element.
 */
import { Group as ObjectGroup } from "../model";
import { renewIds } from "../objects/new-ids";
import { CanvasThumb } from "./canvas-thumb";
import { Element2, type ElementOptions } from "./element2";

/** Groups that were saved as one. */
export class Group extends Element2 {
  async add(options: ElementOptions): Promise<void> {
    if (!options.group) throw new Error("A group needs what was saved of it.");
    const { left, top, width, height } = options.group;
    try {
      const members = await CanvasThumb.getThumb(options.group, "objects");
      const group = new ObjectGroup(members);
      const { scaleX = 1, scaleY = 1, zunElementId } = options;
      // Set after construction, the saved position and size replace what the group worked out from
      // its members.
      group.set({ zunElementId, zunElementType: "group", left, top, width, height, scaleX, scaleY });
      renewIds([group]);
      this.place(group, options, true);
      this.canvas.zunDataChanged();
    } finally {
      // Nothing here starts the loading state; it is ended even on failure, and the error still
      // reaches the caller.
      this.canvas.setLoading(false);
    }
  }
}
