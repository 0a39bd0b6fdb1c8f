import { computed } from "@angular/core";
import { isPageField } from "../../ui/is-field";
import type { Commit, Editing } from "../editing/editing";
import { isBeingTyped } from "../editing/texts";
import { createBeforeUndo } from "./before-undo";
import { holdSelection } from "./held-selection";
import { cutTyping } from "./typed-steps";
import { createUndoHistory, type SnapshotPage } from "./undo-history";
import { createUnfinishedStep } from "./unfinished-step";

/** Undo and redo as a person knows them: one history of all that is done to the page, whether by typing or otherwise. */
export function createSteps(editing: Editing, pageOnCanvas: () => number | null, page: SnapshotPage) {
  const history = createUndoHistory(page);
  const unfinished = createUnfinishedStep(record);
  const { beforeUndo, holdAll, allDone, comesToRest, isUnderWay } = createBeforeUndo();

  editing.on("text:editing:entered", ({ target }) => cutTyping(target.hiddenTextarea!, unfinished.finish));
  editing.on("text:changed", unfinished.typed);
  editing.on("text:editing:exited", endTyping);
  for (const event of ["before:transform", "drop:before"] as const) editing.on(event, unfinished.finish);

  function record(typed = false): void {
    unfinished.forget();
    if (editing.canvas()) history.record(typed);
  }

  /** On the canvas, or in the field beside it. */
  const isTyping = () => isBeingTyped(editing.active()) || (editing.active() !== null && isPageField(document.activeElement));

  function endTyping(): void {
    unfinished.finish();
    // While a step loads, the text is only taken away and brought back.
    if (editing.canvas() && !isTyping()) history.joinTyped();
  }

  /** Goes one step back or forth, where there is one. Whoever types goes on typing. */
  async function go(step: () => Promise<void>, isThere: () => boolean): Promise<void> {
    const meant = editing.store.pageKey();
    await allDone();
    if (pageOnCanvas() !== meant || editing.store.pageKey() !== meant) return;
    editing.tryOn(null);
    unfinished.finish();
    if (!isThere()) return;
    const goOnTyping = isTyping() ? holdSelection(editing) : null;
    try {
      await step();
    } finally {
      goOnTyping?.();
      // The text itself may have been taken back: then nobody leaves it.
      if (!isTyping()) history.joinTyped();
    }
  }

  /** Drops what was only tried since the last step, such as a colour. The same elements stay selected. */
  async function giveUp(): Promise<void> {
    if (!editing.canvas()) return history.settled();
    const selectAgain = holdSelection(editing);
    await history.showAgain();
    selectAgain();
  }

  const isDragging = () => Boolean(editing.canvas()?._currentTransform?.actionPerformed);

  return {
    /** Another page, whose history starts here; null when none is shown. */
    begin(first: string | null): void {
      unfinished.forget();
      history.begin(first);
    },
    record,
    finish: unfinished.finish,
    goesOnWith: unfinished.goesOnWith,

    /** After a change: it is a step, or belongs to one that may go on. */
    commit(commit: Exclude<Commit, false>): void {
      if (!unfinished.takes(commit)) record();
    },

    settled: history.settled,
    lastWhole: history.lastWhole,
    undoWaitsFor: holdAll,

    host: {
      /** A drag that isn't finished is no step yet: it is taken back, and not the step before. */
      undo: () => (isDragging() ? giveUp() : go(history.undo, history.canUndo)),
      redo: () => go(history.redo, history.canRedo),
      giveUp,
      isDragging,
      /** For a field in which the text of an element is typed as on the canvas. */
      typeBeside(field: HTMLTextAreaElement): void {
        cutTyping(field, unfinished.finish);
        field.addEventListener("blur", endTyping);
      },
      /** For work around operations, such as storing a picture first: undo waits for the whole of it. */
      beforeUndo,
      allDone,
      comesToRest,
      isUnderWay,
      canUndo: computed(() => unfinished.exists() || history.canUndo()),
      canRedo: computed(() => !unfinished.exists() && history.canRedo()),
    },
  };
}
