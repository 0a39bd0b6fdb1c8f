import { type model, readAsLeft } from "@wenucraft/canvas-engine";
import type { Trial } from "../editing/editing";
import type { PageOnCanvas } from "./page-on-canvas";

export interface PageRecord {
  objects?: model.ElementRecord[];
  background?: string | null;
  backgroundImage?: model.ElementRecord | null;
}

/** Reads the page from the canvas, as it is without what is merely tried on, and brings it back to an earlier reading. */
export function createPageRecord(page: PageOnCanvas) {
  let trial: Trial | null = null;

  function read(): PageRecord {
    const { canvas } = page.attached()!;
    trial?.putBack();
    try {
      return readAsLeft(canvas, () => canvas.toJSON() as PageRecord);
    } finally {
      trial?.show();
    }
  }

  return {
    read,

    async show(snapshot: string): Promise<void> {
      const { canvas, engine } = page.attached()!;
      page.become("stepping");
      canvas.discardActiveObject();
      const { objects = [], background, backgroundImage } = JSON.parse(snapshot) as PageRecord;
      try {
        await engine.reloadCanvas({ objects, background, backgroundImage });
      } catch (error) {
        page.become("broken");
        throw error;
      }
      page.become("whole");
      canvas.discardActiveObject();
      canvas.requestRenderAll();
    },

    tryOn(next: Trial | null): void {
      trial?.putBack();
      trial = next;
      trial?.show();
      page.canvas()?.requestRenderAll();
    },

    /** The page is left, with what was tried on it. */
    forgetTrial(): void {
      trial = null;
    },
  };
}
