import type { Editing } from "../editing/editing";

/** How the selected element mixes with what lies beneath it. */
export const blending = (editing: Editing) => ({
  setBlendMode(op: GlobalCompositeOperation | "" | null, commit = true): void {
    const object = editing.active();
    if (!object) return;
    object.set({ globalCompositeOperation: op || "source-over" });
    editing.afterStyle([object], commit);
  },

  /** Takes the place of the blend mode in exports without the page's colour. */
  setDownloadBlendMode(op: GlobalCompositeOperation | "" | null, commit = true): void {
    const object = editing.active();
    if (!object) return;
    object.set({ globalCompositeOperationInDownload: op || null });
    editing.afterStyle([object], commit);
  },
});
