import type { Editing, PageObject } from "../../editing/editing";

/** Hiding and locking what is selected, and bringing everything back. */
export const locking = (editing: Editing) => {
  function changeAll(which: (object: PageObject) => boolean, change: (object: PageObject) => void): number {
    const objects = (editing.canvas()?.getObjects() ?? []).filter(which);
    if (objects.length === 0) return 0;
    editing.finishStep();
    objects.forEach(change);
    editing.changed();
    return objects.length;
  }

  return {
    /** Shows the selection when all of it is hidden. */
    toggleSelectedVisible(): void {
      const objects = editing.eachTarget();
      if (objects.length === 0) return;
      const show = objects.every(({ visible }) => !visible);
      editing.select([]);
      for (const object of objects) if (show) object.show(); else object.hide();
      editing.changed();
    },

    /** Unlocks the selection when all of it is locked. */
    toggleSelectedLock(): void {
      const objects = editing.eachTarget();
      if (objects.length === 0) return;
      editing.finishStep();
      const unlock = objects.every(({ locked }) => locked);
      // The frame around several would still be dragged, and they with it.
      for (const object of new Set([...objects, editing.active()!])) if (unlock) object.unlock(); else object.lock();
      editing.changed();
    },

    /** Answers how many were locked. */
    unlockAll: (): number => changeAll(({ locked }) => Boolean(locked), (object) => object.unlock()),

    /** Answers how many were hidden. */
    showAll: (): number => changeAll(({ visible }) => !visible, (object) => object.show()),
  };
};
