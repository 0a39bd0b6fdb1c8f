import { computed, signal } from "@angular/core";
import type { Commit } from "../editing/editing";

/** Longer than a key is held before it repeats. */
const END_OF_RUN_MS = 700;

/** What was done since the last undo step and is none yet: a text being typed, or a run of small changes that may go on. */
export function createUnfinishedStep(record: () => void) {
  const kind = signal<"typed" | "run" | null>(null);
  const isStepping = watchArrowKeys();
  const isOfRun = (commit: Commit) => commit === "run" || isStepping();
  let endOfRun: ReturnType<typeof setTimeout> | undefined;

  return {
    exists: computed(() => kind() !== null),
    isTyped: computed(() => kind() === "typed"),
    isOfRun,
    /** Whether a change belongs to the run that is under way. */
    goesOnWith: (commit: Commit): boolean => kind() === "run" && isOfRun(commit),

    typed: (): void => kind.set("typed"),

    waitForMore(): void {
      clearTimeout(endOfRun);
      endOfRun = setTimeout(record, END_OF_RUN_MS);
      kind.set("run");
    },

    forget(): void {
      clearTimeout(endOfRun);
      kind.set(null);
    },
  };
}

/** Tells whether an arrow key is changing the value of a box or a slider right now. Held down, it sends thirty values a second. */
function watchArrowKeys(): () => boolean {
  let isStepping = false;
  document.addEventListener("keydown", ({ code, target }) => {
    if (!code.startsWith("Arrow") || !(target instanceof HTMLInputElement)) return;
    isStepping = true;
    // The value changes before anything else can happen.
    setTimeout(() => (isStepping = false));
  }, true);
  return () => isStepping;
}
