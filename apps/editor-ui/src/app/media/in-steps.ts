import { type Signal, computed, linkedSignal } from "@angular/core";

/** The start of a list that may hold thousands, and more of it as `more` is called. It begins anew whenever `view` changes. */
export function inSteps<T>(list: Signal<readonly T[]>, step: number, view: () => unknown = () => null) {
  const limit = linkedSignal({ source: view, computation: () => step });
  return {
    shown: computed(() => list().slice(0, limit())),
    isCut: computed(() => list().length > limit()),
    more: () => limit.update((limit) => limit + step),
  };
}
