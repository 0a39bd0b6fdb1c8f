import type { Editing, PageCanvas, PageEngine } from "../../editing/editing";
import { finishTyping } from "../../editing/texts";
import { hideInvertedMasks, showEmptiedMasks } from "../pictures/masks";

export const clipboard = (editing: Editing) => {
  async function place(run: (engine: PageEngine, canvas: PageCanvas) => Promise<unknown>): Promise<void> {
    const canvas = await editing.ready().catch(() => null);
    if (!canvas) return;
    finishTyping(editing);
    const before = canvas.getObjects().length;
    await editing.landing(run(editing.engine()!, canvas));
    if (canvas.getObjects().length === before) return;
    showEmptiedMasks(canvas);
    hideInvertedMasks(canvas);
    editing.changed();
  }

  function copy(): void {
    const canvas = editing.canvas();
    if (!canvas || !editing.active()) return;
    editing.engine()!.contextMenu.copy(canvas);
    // Pasting prefers a picture that another program has copied: from now on, only a newer one.
    editing.platform.dropClipboardImage?.().catch(() => {});
  }

  function deleteSelected(): void {
    const objects = editing.eachTarget();
    if (objects.length === 0) return;
    const canvas = editing.canvas()!;
    canvas.discardActiveObject();
    canvas.remove(...objects);
    showEmptiedMasks(canvas);
    editing.changed();
  }

  return {
    copy,
    deleteSelected,

    cut(): void {
      copy();
      deleteSelected();
    },

    /** What was copied last, beside where it stood. */
    paste: (): Promise<void> => place((engine, canvas) => engine.contextMenu.paste(canvas)),

    async duplicate(): Promise<void> {
      if (editing.active()) await place((engine, canvas) => engine.contextMenu.duplicate(canvas));
    },
  };
};
