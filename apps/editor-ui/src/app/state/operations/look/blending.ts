import type { Editing, PageObject } from "../../editing/editing";

export interface BlendSummary {
  op: string;
  /** Takes the place of `op` in exports without the page's colour. */
  download: string | null;
}

export const readBlend = (object: PageObject): BlendSummary => ({
  op: object.globalCompositeOperation || "source-over",
  download: object.globalCompositeOperationInDownload || null,
});

/** How the selected element mixes with what lies beneath it. */
export const blending = (editing: Editing) => ({
  setBlendMode(op: GlobalCompositeOperation | "" | null, commit = true): void {
    const object = editing.active();
    if (!object) return;
    editing.change([object], () => object.set({ globalCompositeOperation: op || "source-over" }), commit);
  },

  /** Takes the place of the blend mode in exports without the page's colour. */
  setDownloadBlendMode(op: GlobalCompositeOperation | "" | null, commit = true): void {
    const object = editing.active();
    if (!object) return;
    editing.change([object], () => object.set({ globalCompositeOperationInDownload: op || null }), commit);
  },
});
