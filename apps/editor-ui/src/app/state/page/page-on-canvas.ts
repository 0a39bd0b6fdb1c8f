import { computed, signal } from "@angular/core";
import type { PageCanvas, PageEngine } from "../editing/editing";

/** "stepping" is loading as well: the same page, as undo leaves it. */
type State = "loading" | "stepping" | "whole" | "broken";

interface Attached {
  canvas: PageCanvas;
  engine: PageEngine;
}

/**
 * Which page the canvas holds. A page is read from the canvas, changed on it and saved from it
 * only while the canvas holds that page whole and it is the open one.
 */
export function createPageOnCanvas(openPage: () => number | null) {
  const attached = signal<Attached | null>(null);
  const held = signal<{ page: number | null; state: State }>({ page: null, state: "broken" });
  const waiting: (() => void)[] = [];

  const whole = computed(() => {
    const { page, state } = held();
    return state === "whole" && page === openPage() ? attached() : null;
  });

  function become(state: State, page = held().page): void {
    held.set({ page, state });
    const layer = attached()?.canvas.upperCanvasEl;
    if (layer) layer.style.pointerEvents = state === "whole" ? "" : "none";
    for (const goOn of waiting.splice(0)) goOn();
  }

  return {
    attached,
    /** The page that the canvas holds, or is about to. */
    page: () => held().page,
    isStepping: () => held().state === "stepping",
    become,

    canvas: (): PageCanvas | null => whole()?.canvas ?? null,
    engine: (): PageEngine | null => whole()?.engine ?? null,

    /** The canvas once it holds `page`; null without an open page. Rejects when another page was opened instead. */
    async ready(page = openPage()): Promise<PageCanvas | null> {
      for (;;) {
        if (page !== openPage()) throw new Error("the page it was meant for is no longer open");
        if (page === null) return null;
        const canvas = whole()?.canvas;
        if (canvas) return canvas;
        if (held().page === page && held().state === "broken") throw new Error("the page could not be drawn");
        await new Promise<void>((goOn) => waiting.push(goOn));
      }
    },
  };
}

export type PageOnCanvas = ReturnType<typeof createPageOnCanvas>;
