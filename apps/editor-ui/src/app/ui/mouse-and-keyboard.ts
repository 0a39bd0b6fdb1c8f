import { DestroyRef, inject } from "@angular/core";
import { isCanvasField } from "./is-field";

/**
 * A control used with the mouse leaves the keyboard to the page: the next key is for the element just changed,
 * not for the button or slider that changed it, and a text being typed on the canvas goes on.
 */
export function leaveKeyboardToPage(page: Document): void {
  let byMouse = false;
  /** The field of a text that is being typed, when the press took the keyboard from it. */
  let typing: HTMLElement | null = null;
  page.addEventListener("pointerdown", () => (byMouse = true), true);
  page.addEventListener("keydown", () => (byMouse = false), true);

  page.addEventListener("mousedown", (event) => {
    const button = event.target instanceof Element && event.target.closest("button");
    typing = isCanvasField(page.activeElement) ? (page.activeElement as HTMLElement) : null;
    // A dialog keeps the keyboard, and what can be dragged away needs the press as it is.
    if (!button || button.closest("[role=dialog], [draggable=true]")) return;
    event.preventDefault();
    // A menu's own search goes on while things are picked from the menu.
    if (!button.closest("[role=listbox]")?.contains(page.activeElement)) finishEntry(page);
  });
  // Pressed with the mouse inside something draggable, it took the focus: the space bar would press it again.
  for (const end of ["click", "dragend"]) {
    page.addEventListener(end, () => {
      const focused = page.activeElement;
      if (!byMouse || !(focused instanceof HTMLButtonElement) || !focused.closest("[draggable=true]") || focused.closest("[role=dialog]")) return;
      focused.blur();
      typing?.focus({ preventScroll: true });
    }, true);
  }
  page.addEventListener("change", ({ target }) => {
    const isPointed = target instanceof HTMLSelectElement || (target instanceof HTMLInputElement && ["range", "color", "checkbox"].includes(target.type));
    if (byMouse && isPointed && !target.closest("[role=dialog]")) target.blur();
  });
}

/** What was typed into a box is for the element it was typed for: it ends before a press does anything else. */
export function finishEntry(page: Document): void {
  const focused = page.activeElement;
  if (focused instanceof HTMLElement && !isCanvasField(focused)) focused.blur();
}

/** Call it while what takes the keyboard is being created: once it goes, the keyboard returns to where it was. */
export function returnKeyboard(): void {
  const before = document.activeElement;
  inject(DestroyRef).onDestroy(() => {
    if (before instanceof HTMLElement) before.focus({ preventScroll: true });
  });
}

/** Ends the entry, runs, and lets the person go on typing. */
export function afterEntry<T>(page: Document, run: () => T): T {
  const focused = page.activeElement;
  finishEntry(page);
  try {
    return run();
  } finally {
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  }
}
