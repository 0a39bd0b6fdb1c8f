import { isSignal, signal } from "@angular/core";

/** A clip has 12 s to land. A program that hangs with what was copied in it may never answer. */
const PATIENCE_MS = 15_000;

/** Lets undo wait for what was begun before, so that it takes that back and not the step before. */
export function createBeforeUndo() {
  const begun = new Set<Promise<unknown>>();
  const isUnderWay = signal(false);
  const count = () => isUnderWay.set(begun.size > 0);

  /** Given `chosen`, nothing has begun until the person has chosen. */
  function beforeUndo<T>(work: Promise<T>, chosen?: Promise<unknown>): Promise<T> {
    let isDone = false;
    const begin = () => {
      if (!isDone) begun.add(work);
      count();
    };
    if (chosen) chosen.then(begin, () => {});
    else begin();
    return work.finally(() => {
      isDone = true;
      begun.delete(work);
      count();
    });
  }

  /** Holds whatever an operation begins. None has to remember it. */
  function holdAll<T extends object>(operations: T): T {
    const held = Object.entries(operations).map(([name, operation]) => {
      if (typeof operation !== "function" || isSignal(operation)) return [name, operation];
      return [name, (...args: unknown[]) => {
        const answer: unknown = operation(...args);
        return answer instanceof Promise ? beforeUndo(answer, args.find((arg) => arg instanceof Promise)) : answer;
      }];
    });
    return Object.fromEntries(held) as T;
  }

  /** For who only looks on. False when nothing has moved for too long. */
  async function comesToRest(): Promise<boolean> {
    while (begun.size > 0) {
      let timer: ReturnType<typeof setTimeout> | undefined;
      const late = new Promise<boolean>((resolve) => (timer = setTimeout(resolve, PATIENCE_MS, true)));
      const next = Promise.race(begun).then(() => false, () => false);
      const isLate = await Promise.race([next, late]);
      clearTimeout(timer);
      if (isLate) return false;
    }
    return true;
  }

  /** Nothing is on its way any more, or nothing has moved for too long: the next undo doesn't wait for that again. */
  async function allDone(): Promise<void> {
    if (!(await comesToRest())) begun.clear();
    count();
  }

  return { beforeUndo, holdAll, allDone, comesToRest, isUnderWay: isUnderWay.asReadonly() };
}
