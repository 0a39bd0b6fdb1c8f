import { model } from "@wenucraft/canvas-engine";
import { isBeingTyped } from "../../editing/texts";
import type { Editing, PageObject } from "../../editing/editing";

export const choosing = (editing: Editing) => {
  /** The bottom of the stack first. */
  const selectable = () =>
    (editing.canvas()?.getObjects() ?? []).filter((object) => object.selectable && object.evented && object.visible && !object.locked);

  /** What was typed so far stays. */
  const clearSelection = () => editing.select([]);

  return {
    activeObject: (): PageObject | null => editing.active(),

    isEditingText: (): boolean => isBeingTyped(editing.active()),

    selectAll(): void {
      const objects = selectable();
      if (objects.length > 0) editing.select(objects);
    },

    clearSelection,
    deselect: clearSelection,

    /** A menu is for what was clicked; a click on one of several chosen elements means them all. */
    chooseUnderPointer(event: MouseEvent): void {
      const canvas = editing.canvas();
      if (!canvas) return;
      canvas._resetTransformEventData();
      const { target: met, currentTarget } = canvas.findTarget(event);
      // In the frame around several, there may be others.
      const target = met instanceof model.ActiveSelection && currentTarget ? currentTarget : met;
      if (!target) clearSelection();
      else if (target !== editing.active() && !canvas.getActiveObjects().includes(target)) editing.select([target]);
    },

    /** +1 goes down the stack from the topmost element, −1 up from the lowest. */
    selectNext(step: 1 | -1): void {
      const objects = selectable().reverse();
      if (objects.length === 0) return;
      const current = objects.indexOf(editing.active()!);
      const start = current < 0 && step < 0 ? 0 : current;
      editing.select([objects[(start + step + objects.length) % objects.length]]);
    },
  };
};
