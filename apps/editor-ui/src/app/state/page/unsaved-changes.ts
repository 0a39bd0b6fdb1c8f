import { computed, signal } from "@angular/core";
import type { DesignStore } from "../design-store";

/** Changes are counted, so that one made while a save runs is still unsaved when the save has ended. */
export function createUnsavedChanges(design: Pick<DesignStore, "changeCount">) {
  const onCanvas = signal(0);
  const saved = signal(0);
  const made = () => onCanvas() + design.changeCount();

  return {
    dirty: computed(() => made() !== saved()),

    markDirty(): void {
      onCanvas.update((count) => count + 1);
    },

    /** What a save notes when it reads the page, and hands to `markClean` once it is stored. */
    changeCount: made,

    /** Never back: a save may answer when later changes have been given up already. */
    markClean(upTo = made()): void {
      saved.update((before) => Math.max(before, upTo));
    },
  };
}
