import { isCanvasField, isPageField } from "./is-field";

/** What was typed into a box is for the element it was typed for: it ends before a press does anything else. */
export function finishEntry(page: Document): void {
  const focused = page.activeElement;
  if (focused instanceof HTMLElement && !isCanvasField(focused)) focused.blur();
}

/** Ends the entry, runs, and lets the person go on typing. */
export function afterEntry<T>(page: Document, run: () => T): T {
  const focused = page.activeElement;
  // What stands there is on the page already, and its undo steps stay apart.
  if (isPageField(focused)) return run();
  finishEntry(page);
  try {
    return run();
  } finally {
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  }
}
