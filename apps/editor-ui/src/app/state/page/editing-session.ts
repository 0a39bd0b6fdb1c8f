import { type Signal, computed, linkedSignal, signal } from "@angular/core";
import { model, renewTwins } from "@wenucraft/canvas-engine";
import type { SerialisedPage } from "../design-store";
import type { Editing, PageCanvas, PageEngine, PageEvents, PageObject } from "../editing/editing";
import { isBeingTyped } from "../editing/texts";
import { meanWhatIsSeenWithClick } from "./click";
import { holdBackSmallDrags } from "./drag-threshold";
import { meanWhatIsSeenWithFrame } from "./frame-choice";
import { createPageOnCanvas } from "./page-on-canvas";
import { createPageRecord, type PageRecord } from "./page-record";
import { meanWhatIsSeenWithShift } from "./shift-click";
import { createSteps } from "./steps";
import { createUnsavedChanges } from "./unsaved-changes";

type Handler = [keyof PageEvents, (event: never, canvas: PageCanvas) => void];

/** The frame around every editing operation: which page the canvas holds, its undo steps, and what counts as unsaved. */
export function createEditingSession(services: Pick<Editing, "store" | "fonts" | "platform">) {
  const page = createPageOnCanvas(services.store.pageKey);
  const record = createPageRecord(page);
  const changes = createUnsavedChanges(services.store);
  const revision = signal(0);
  const handlers: Handler[] = [];
  const arrivals = new Set<Promise<unknown>>();

  const refresh = () => revision.update((count) => count + 1);
  const active = () => page.canvas()?.getActiveObject() ?? null;

  const editing: Editing = {
    ...services,
    canvas: page.canvas,
    engine: page.engine,
    ready: page.ready,
    active,
    refresh,

    landing(arrival) {
      arrivals.add(arrival);
      return arrival.finally(() => arrivals.delete(arrival));
    },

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
      if (!steps.goesOnWith(commit)) steps.finish();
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
      if (commit) steps.commit(commit);
    },

    finishStep: () => steps.finish(),

    bringAlong(objects) {
      for (const object of objects) {
        object.zunUpdateGradient();
        object.zunUpdateClipPath();
        object.setCoords();
      }
      const selected = active();
      // Where texts grew out of the frame around several elements, nobody could drag them.
      if (selected instanceof model.ActiveSelection) selected.triggerLayout();
      else selected?.setCoords();
      const canvas = page.canvas();
      // First the texts that repeat these: they may mask pictures too.
      canvas?.fire("zun_object_moving", undefined);
      canvas?.fire("zun_after_object_update", { type: "look" });
    },

    on(event, handler) {
      handlers.push([event, handler]);
    },

    tryOn: record.tryOn,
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
  editing.on("text:editing:exited", refresh);
  editing.on("text:changed", () => {
    refresh();
    markChanged();
  });
  editing.on("zun:data_changed", markChanged);
  editing.on("object:modified", () => {
    syncSelection();
    markChanged();
    steps.record();
  });

  function syncSelection(): void {
    // What shows the selection stays while a step loads.
    if (!page.canvas()) return;
    setChanging(false);
    steps.finish();
    const object = active();
    if (object) allowStretching(object);
    refresh();
  }

  /** Loading a page fires the same events as a person's changes. */
  function markChanged(): void {
    if (page.canvas()) changes.markDirty();
  }

  const steps = createSteps(editing, page.page, {
    read: () => JSON.stringify(record.read()),
    async show(snapshot) {
      await record.show(snapshot);
      changes.markDirty();
      refresh();
    },
  });

  /** The page is now on the canvas, and its history starts here. */
  function beginPage(): void {
    const { canvas } = page.attached()!;
    page.become("whole");
    canvas.discardActiveObject();
    renewTwins(canvas.getObjects());
    steps.begin(JSON.stringify(record.read()));
    refresh();
  }

  function leavePage(): void {
    record.forgetTrial();
    steps.begin(null);
  }

  const host = {
    /** Before every draw, in the same step that reads the page from the store. Wait for it: something may still be on its way. */
    async pageLoading(): Promise<void> {
      const next = services.store.pageKey();
      await Promise.allSettled([steps.settled(), ...arrivals]);
      leavePage();
      page.become("loading", next);
      page.attached()?.canvas.discardActiveObject();
      refresh();
    },

    /** After the first draw on a new canvas. */
    attach(canvas: PageCanvas, engine: PageEngine): void {
      page.attached.set({ canvas, engine });
      holdBackSmallDrags(canvas);
      meanWhatIsSeenWithClick(canvas);
      meanWhatIsSeenWithShift(canvas);
      meanWhatIsSeenWithFrame(canvas);
      for (const [event, handler] of handlers) canvas.on(event, (data) => handler(data as never, canvas));
      // Guides are drawn by one of them: the first draw was without.
      canvas.requestRenderAll();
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
      const whole = steps.lastWhole();
      if (whole === null) return null;
      const text = active();
      // Leaving an open text changes nothing of what is read here.
      if (isBeingTyped(text)) Object.assign(text, { _textBeforeEdit: text.text });
      const { objects = [], background, backgroundImage = null } = page.canvas() ? record.read() : (JSON.parse(whole) as PageRecord);
      return { elements: objects, background: background || null, backgroundImage };
    },

    /** The canvas shows the open page, and all of it. */
    isPageShown: computed(() => page.canvas() !== null),

    ...steps.host,
    ...changes,
  };

  /** Worked out again when it is read after a change, however many changes there were. What screens show stays while a step loads. */
  const published = <T>(read: (canvas: PageCanvas | null) => T): Signal<T> => linkedSignal<number, T>({
    source: revision,
    computation: (_revision, before) => (before && page.isStepping() ? before.value : read(page.attached()?.canvas ?? null)),
  });

  return { editing, host, published, undoWaitsFor: steps.undoWaitsFor };
}

/** Designs made elsewhere may have the side handles off. */
function allowStretching(object: PageObject): void {
  if (object.type === "line" || !["image", "shape", "text"].includes(object.zunElementType ?? "")) return;
  // What is merely selected is recorded as before.
  for (const handle of ["mt", "mb", "ml", "mr"]) if (!object.isControlVisible(handle)) object.setControlVisible(handle, true);
}
