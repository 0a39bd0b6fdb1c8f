import { DestroyRef, inject } from "@angular/core";
import { finishEntry } from "./finish-entry";
import { isPageField } from "./is-field";
import { isOnScrollbar } from "./scrollbar";

const TYPED_INTO = "textarea, audio, input:not([type=range], [type=color], [type=checkbox])";
/** Nothing leaves these but by closing them. */
export const OPEN = "[role=dialog], [role=menu], [role=listbox], select:open";

/**
 * The keyboard is the page's: the text being typed on the canvas has it, or else the commands for what is selected.
 * A control has it only while it is open or typed into, or when somebody came to it by keys.
 */
export function leaveKeyboardToPage(page: Document): void {
  let pressed = false;
  /** How the keyboard came to the control that has it. Screen readers move it without any key. */
  let byMouse = false;
  /** It had the keyboard, by keys, until it greyed out. */
  let greyedOut: Element | null = null;

  /** What is typed for the page is taken back step by step, and goes on. */
  const typingGoesOn = (press: MouseEvent) => isPageField(page.activeElement) && (press.target as Element).closest(".history") !== null;
  const textOnCanvas = () => page.querySelector<HTMLElement>("textarea[data-fabric]");
  const isUsed = (control: Element) => !byMouse || control.matches(`${TYPED_INTO}, :active`) || !page.body.contains(control);
  const settle = () => {
    const control = page.activeElement as HTMLElement;
    if (!page.hasFocus() || page.querySelector(OPEN) || (control !== page.body && isUsed(control))) return;
    const text = textOnCanvas();
    if (text) text.focus({ preventScroll: true });
    else control.blur();
  };

  page.addEventListener("pointerdown", (event) => {
    pressed = byMouse = true;
    // Of a press on a greyed-out button, the page hears no more than this.
    if (typingGoesOn(event) && (event.target as Element).closest(":disabled")) event.preventDefault();
  }, true);
  page.addEventListener("focusin", ({ target, relatedTarget }) => {
    // Within a drop-down it goes from one choice to the next, and back when the list closes.
    const list = (target as Element).closest("select");
    if (!list?.contains(relatedTarget as Element | null)) byMouse = pressed;
    greyedOut = null;
    settle();
  });
  for (const type of ["click", "dragend"]) page.addEventListener(type, settle);
  page.addEventListener("focusout", ({ target }) => setTimeout(() => {
    if (page.activeElement === page.body && (target as Element).matches(":disabled")) greyedOut = target as Element;
    settle();
  }));
  page.addEventListener("pointerup", () => setTimeout(() => {
    settle();
    pressed = false;
  }));

  page.addEventListener("keydown", (event) => {
    pressed = false;
    // The browser goes on to the control beside it. The page's command would pick an element, for the next key to change.
    if (event.code === "Tab" && !byMouse && greyedOut?.isConnected) event.stopImmediatePropagation();
  }, true);
  page.addEventListener("keydown", (event) => {
    if (event.key === "Enter" && !event.isComposing && event.target instanceof HTMLInputElement && textOnCanvas() && !page.querySelector(OPEN)) {
      // It finishes the entry, and breaks no line in the text that goes on.
      event.preventDefault();
      event.target.blur();
    }
    settle();
  });

  page.addEventListener("mousedown", (event) => {
    // Whoever looks further down goes on typing.
    if (isOnScrollbar(event) || typingGoesOn(event)) return event.preventDefault();
    const target = event.target as Element;
    // A dialog keeps the keyboard, and what can be dragged away needs the press as it is.
    if (target.closest("button") && !target.closest("[role=dialog], [draggable=true]")) event.preventDefault();
    const entry = page.activeElement;
    // A menu's own search goes on while things are picked from the menu.
    if (entry?.matches(TYPED_INTO) && !entry.contains(target) && !target.closest("[role=listbox]")?.contains(entry)) finishEntry(page);
  }, true);
}

/** Call it while what takes the keyboard is being created: once it goes, the keyboard returns to where it was. */
export function returnKeyboard(): void {
  const before = document.activeElement;
  // What can be dragged took it from the mouse, by a press that had to stay as it is.
  const isByMouse = before?.matches("[draggable=true]:not(:focus-visible)");
  inject(DestroyRef).onDestroy(() => {
    if (before instanceof HTMLElement && !isByMouse && document.activeElement === document.body) before.focus({ preventScroll: true });
  });
}
