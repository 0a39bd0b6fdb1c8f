import { computed, signal } from "@angular/core";
import { model, renewTwins } from "@wenucraft/canvas-engine";
import type { SerialisedPage } from "../design-store";
import type { Editing, PageCanvas, PageEngine, PageEvents, PageObject, Trial } from "../editing/editing";
import { finishTyping, isBeingTyped } from "../editing/texts";
import { holdBackSmallDrags } from "./drag-threshold";
import { holdSelection } from "./held-selection";
import { createPageOnCanvas } from "./page-on-canvas";
import { createUndoHistory } from "./undo-history";
import { createUnfinishedStep } from "./unfinished-step";
import { createUnsavedChanges } from "./unsaved-changes";

interface PageRecord {
  objects?: model.ElementRecord[];
  background?: string | null;
  backgroundImage?: model.ElementRecord | null;
}

/** A large clip takes longer, and so does a program that hangs with what was copied in it: then undo goes ahead. */
const PATIENCE_MS = 2000;

type Handler = [keyof PageEvents, (event: never, canvas: PageCanvas) => void];

/** The frame around every editing operation: which page the canvas holds, its undo steps, and what counts as unsaved. */
export function createEditingSession(services: Pick<Editing, "store" | "fonts" | "platform">) {
  const page = createPageOnCanvas(services.store.pageKey);
  const history = createUndoHistory({ read: () => JSON.stringify(readPage()), show: showSnapshot });
  const changes = createUnsavedChanges(services.store);
  const revision = signal(0);
  const handlers: Handler[] = [];
  const arrivals = new Set<Promise<unknown>>();
  const begun = new Set<Promise<unknown>>();
  let trial: Trial | null = null;
  const unfinished = createUnfinishedStep(recordStep);

  const refresh = () => revision.update((count) => count + 1);
  const active = () => page.canvas()?.getActiveObject() ?? null;

  const editing: Editing = {
    ...services,
    canvas: page.canvas,
    engine: page.engine,
    ready: page.ready,
    active,
    refresh,

    landing: (arrival) => keepIn(arrivals, arrival),
    beforeUndo: (change) => keepIn(begun, change),

    eachTarget: () => page.canvas()?.getActiveObjects() ?? [],
    find: (id) => page.canvas()?.getObjects().find((object) => object.id === id) ?? null,

    select(objects) {
      const canvas = page.canvas();
      if (!canvas) return;
      if (objects.length === 0) canvas.discardActiveObject();
      else canvas.setActiveObject(objects.length === 1 ? objects[0] : new model.ActiveSelection(objects, { canvas }));
      canvas.requestRenderAll();
      refresh();
    },

    change(objects, work, commit = true) {
      if (!unfinished.goesOnWith(commit)) editing.finishStep();
      setChanging(commit !== true);
      for (const object of objects) object.imagePatternBeforeUpdateMinions(object);
      work();
      for (const object of objects) object.imagePatternUpdateMinions(object);
      editing.bringAlong(objects);
      editing.changed(commit);
    },

    changed(commit = true) {
      const canvas = page.canvas();
      if (!canvas) return;
      canvas.requestRenderAll();
      canvas.zunDataChanged();
      refresh();
      if (commit && !unfinished.takes(commit)) recordStep();
    },

    finishStep() {
      if (unfinished.exists()) recordStep();
    },

    bringAlong(objects) {
      for (const object of objects) {
        object.zunUpdateGradient();
        object.zunUpdateClipPath();
        object.setCoords();
      }
      active()?.setCoords();
      const canvas = page.canvas();
      // First the texts that repeat these: they may mask pictures too.
      canvas?.fire("zun_object_moving", undefined);
      canvas?.fire("zun_after_object_update", { type: "look" });
    },

    on(event, handler) {
      handlers.push([event, handler]);
    },

    tryOn(next) {
      trial?.putBack();
      trial = next;
      trial?.show();
      page.canvas()?.requestRenderAll();
    },
  };

  /** On the way to a change, the canvas draws the selected elements alone. */
  function setChanging(isChanging: boolean): void {
    const canvas = page.canvas();
    if (canvas) canvas.zunIsChanging = isChanging;
  }

  editing.on("selection:created", syncSelection);
  editing.on("selection:updated", syncSelection);
  editing.on("selection:cleared", syncSelection);
  editing.on("zun:canvas_after_order", refresh);
  editing.on("text:selection:changed", refresh);
  editing.on("text:editing:exited", () => {
    refresh();
    editing.finishStep();
  });
  editing.on("before:transform", () => {
    // A press into a text that is being typed only moves its caret.
    if (!isBeingTyped(active())) editing.finishStep();
  });
  editing.on("text:changed", () => {
    refresh();
    unfinished.typed();
    if (unfinished.isTakenBack() && history.wentBack()) unfinished.forget();
    markChanged();
  });
  editing.on("zun:data_changed", markChanged);
  editing.on("object:modified", () => {
    syncSelection();
    markChanged();
    recordStep();
  });

  function syncSelection(): void {
    // What shows the selection stays while a step loads.
    if (!page.canvas()) return;
    setChanging(false);
    editing.finishStep();
    const object = active();
    if (object) allowStretching(object);
    refresh();
  }

  /** Loading a page fires the same events as a person's changes. */
  function markChanged(): void {
    if (page.canvas()) changes.markDirty();
  }

  function recordStep(): void {
    unfinished.forget();
    if (page.canvas()) history.record();
  }

  function readPage(): PageRecord {
    trial?.putBack();
    try {
      return page.attached()!.canvas.toJSON();
    } finally {
      trial?.show();
    }
  }

  async function showSnapshot(snapshot: string): Promise<void> {
    const { canvas, engine } = page.attached()!;
    page.become("loading");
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
    canvas.renderAll();
    changes.markDirty();
    refresh();
  }

  async function step(take: () => Promise<void>): Promise<void> {
    const meant = services.store.pageKey();
    if (begun.size > 0) await Promise.race([Promise.allSettled(begun), new Promise((goOn) => setTimeout(goOn, PATIENCE_MS))]);
    if (page.page() !== meant || services.store.pageKey() !== meant) return;
    editing.tryOn(null);
    const goOnTyping = isBeingTyped(active()) ? holdSelection(editing) : null;
    finishTyping(editing);
    await take();
    goOnTyping?.();
  }

  /** The page is now on the canvas, and its history starts here. */
  function beginPage(): void {
    const { canvas } = page.attached()!;
    page.become("whole");
    canvas.discardActiveObject();
    renewTwins(canvas.getObjects());
    history.begin(JSON.stringify(readPage()));
    refresh();
  }

  function leavePage(): void {
    unfinished.forget();
    trial = null;
    history.begin(null);
  }

  const host = {
    /** Before every draw, in the same step that reads the page from the store. Wait for it: something may still be on its way. */
    async pageLoading(): Promise<void> {
      const next = services.store.pageKey();
      await Promise.allSettled([history.settled(), ...arrivals]);
      leavePage();
      page.become("loading", next);
      page.attached()?.canvas.discardActiveObject();
      refresh();
    },

    /** After the first draw on a new canvas. */
    attach(canvas: PageCanvas, engine: PageEngine): void {
      page.attached.set({ canvas, engine });
      holdBackSmallDrags(canvas);
      for (const [event, handler] of handlers) canvas.on(event, (data) => handler(data as never, canvas));
      beginPage();
    },

    /** After a later draw, on the same canvas. */
    pageLoaded: beginPage,

    /** After a draw that failed: what the canvas shows is never read. */
    pageFailed(): void {
      page.become("broken");
      refresh();
    },

    detach(): void {
      leavePage();
      page.attached.set(null);
      page.become("broken", null);
      refresh();
    },

    /**
     * The open page for a save, a recovery copy or a page command: as the canvas last held it whole.
     * Null when the canvas doesn't hold the open page; the document's own record is the right one then.
     */
    serialisePage(): SerialisedPage | null {
      if (page.page() === null || page.page() !== services.store.pageKey()) return null;
      const whole = history.lastWhole();
      if (whole === null) return null;
      const record = page.canvas() ? readPage() : (JSON.parse(whole) as PageRecord);
      return { elements: record.objects ?? [], background: record.background || null, backgroundImage: record.backgroundImage ?? null };
    },

    /** The canvas shows the open page, and all of it. */
    isPageShown: computed(() => page.canvas() !== null),

    undo: () => step(history.undo),
    redo: () => step(history.redo),
    /** Drops what was only tried since the last step, such as a colour. The same elements stay selected. */
    async giveUp(): Promise<void> {
      if (!page.canvas()) return history.settled();
      const selectAgain = holdSelection(editing);
      await history.showAgain();
      selectAgain();
    },
    finishStep: editing.finishStep,
    beforeUndo: editing.beforeUndo,
    /** Something was typed since the last step. */
    hasTyped: unfinished.isTyped,
    canUndo: computed(() => unfinished.exists() || history.canUndo()),
    canRedo: computed(() => !unfinished.exists() && history.canRedo()),
    ...changes,
  };

  /** Worked out again when it is read after a change, however many changes there were. */
  const published = <T>(read: (canvas: PageCanvas | null) => T) => computed(() => (revision(), read(page.attached()?.canvas ?? null)));

  return { editing, host, published };
}

function keepIn<T>(set: Set<Promise<unknown>>, work: Promise<T>): Promise<T> {
  set.add(work);
  return work.finally(() => set.delete(work));
}

/** Designs made elsewhere may have the side handles off. */
function allowStretching(object: PageObject): void {
  if (object.type === "line" || !["image", "shape", "text"].includes(object.zunElementType ?? "")) return;
  // What is merely selected is recorded as before.
  for (const handle of ["mt", "mb", "ml", "mr"]) if (!object.isControlVisible(handle)) object.setControlVisible(handle, true);
}
