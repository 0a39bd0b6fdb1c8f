import { isBeingTyped } from "../../editing/texts";
import type { Editing, PageObject } from "../../editing/editing";

/** Choosing elements without a pointer. */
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
