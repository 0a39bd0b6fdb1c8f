import type { Editing, PageCanvas, PageEngine } from "../../editing/editing";
import { finishTyping } from "../../editing/texts";
import { hideInvertedMasks, showEmptiedMasks, withMasks } from "../pictures/masks";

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

  /** Copied alone, a masked picture would be seen within the original's mask only. True when there was one to choose. */
  function chooseMasksToo(): boolean {
    const chosen = editing.eachTarget();
    const whole = withMasks(chosen, editing.canvas()?.getObjects() ?? []);
    if (whole.length <= chosen.length) return false;
    editing.select(whole);
    return true;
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
    copy(): void {
      const chosen = editing.eachTarget();
      const isMore = chooseMasksToo();
      copy();
      if (isMore) editing.select(chosen);
    },

    deleteSelected,

    cut(): void {
      chooseMasksToo();
      copy();
      deleteSelected();
    },

    /** What was copied last, beside where it stood. */
    paste: (): Promise<void> => place((engine, canvas) => engine.contextMenu.paste(canvas)),

    async duplicate(): Promise<void> {
      if (!editing.active()) return;
      await place((engine, canvas) => {
        chooseMasksToo();
        return engine.contextMenu.duplicate(canvas);
      });
    },
  };
};
