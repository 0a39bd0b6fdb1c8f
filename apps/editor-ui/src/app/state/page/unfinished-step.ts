import { computed, signal } from "@angular/core";
import type { Commit } from "../editing/editing";

/** Longer than a key is held before it repeats. */
const END_OF_RUN_MS = 700;

/** What was done since the last undo step and is none yet: a text being typed, on the canvas or in a field, or a run of small changes that may go on. */
export function createUnfinishedStep(record: (typed: boolean) => void) {
  const kind = signal<"typed" | "run" | null>(null);
  let endOfRun: ReturnType<typeof setTimeout> | undefined;

  /** An arrow key is doing its work in a field: held in a box or on a slider, it sends thirty values a second. */
  let isStepping = false;
  document.addEventListener("keydown", ({ code, target }) => {
    if (!code.startsWith("Arrow") || !(target instanceof HTMLInputElement)) return;
    isStepping = true;
    setTimeout(() => (isStepping = false));
  }, true);

  const unfinishedBy = (commit: Commit) => (commit === "typed" ? commit : commit === "run" || isStepping ? "run" : null);

  function forget(): void {
    clearTimeout(endOfRun);
    kind.set(null);
  }

  function finish(): void {
    const was = kind();
    forget();
    if (was) record(was === "typed");
  }

  return {
    exists: computed(() => kind() !== null),
    /** Whether a change belongs to what is under way. */
    goesOnWith: (commit: Commit): boolean => kind() !== null && kind() === unfinishedBy(commit),

    typed: (): void => kind.set("typed"),

    /** Waits for more of the same; false when the change is a step by itself. */
    takes(commit: Commit): boolean {
      const next = unfinishedBy(commit);
      if (next === null) return false;
      clearTimeout(endOfRun);
      if (next === "run") endOfRun = setTimeout(finish, END_OF_RUN_MS);
      kind.set(next);
      return true;
    },

    /** It is a step now. */
    finish,
    forget,
  };
}
