import { computed, signal } from "@angular/core";
import type { Commit } from "../editing/editing";

/** Longer than a key is held before it repeats. */
const END_OF_RUN_MS = 700;

/** What was done since the last undo step and is none yet: a text being typed, on the canvas or in a field, or a run of small changes that may go on. */
export function createUnfinishedStep(record: () => void) {
  const kind = signal<"typed" | "taken back" | "entry" | "run" | null>(null);
  let endOfRun: ReturnType<typeof setTimeout> | undefined;

  /** What the key that is pressed does to its field, until all that follows from it is done. */
  let doing: "step" | "take back" | null = null;
  const note = (what: typeof doing) => {
    doing = what;
    setTimeout(() => (doing = null));
  };
  // An arrow key held in a box or on a slider sends thirty values a second.
  document.addEventListener("keydown", ({ code, target }) => {
    if (code.startsWith("Arrow") && target instanceof HTMLInputElement) note("step");
  }, true);
  // A text takes back its last letters, or brings them again. What was typed stays a step, whatever is typed then.
  document.addEventListener("beforeinput", ({ inputType }) => {
    if (!inputType.startsWith("history")) return;
    if (kind() === "typed") record();
    note("take back");
  }, true);

  const unfinishedBy = (commit: Commit) => (commit === "entry" ? commit : commit === "run" || doing === "step" ? "run" : null);

  return {
    exists: computed(() => kind() !== null),
    isTyped: computed(() => kind() === "typed" || kind() === "taken back"),
    isTakenBack: (): boolean => kind() === "taken back",
    /** Whether a change belongs to what is under way. */
    goesOnWith: (commit: Commit): boolean => kind() !== null && kind() === unfinishedBy(commit),

    typed: (): void => kind.set(doing === "take back" ? "taken back" : "typed"),

    /** Waits for more of the same; false when the change is a step by itself. */
    takes(commit: Commit): boolean {
      const next = unfinishedBy(commit);
      if (next === null) return false;
      clearTimeout(endOfRun);
      if (next === "run") endOfRun = setTimeout(record, END_OF_RUN_MS);
      kind.set(next);
      return true;
    },

    forget(): void {
      clearTimeout(endOfRun);
      kind.set(null);
    },
  };
}
