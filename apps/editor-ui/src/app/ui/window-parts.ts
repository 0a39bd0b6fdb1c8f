import { OPEN } from "./mouse-and-keyboard";

/** Around the page, in the order of Tab. */
const PARTS = "wenu-root > header, wenu-sidebar, .pagebar, wenu-inspector";

/** Brings the keyboard from the page to the controls around it, part by part, and back: Tab picks elements there, and leads to none. */
export function goToPart(page: Document, by: 1 | -1): void {
  if (page.querySelector(OPEN)) return;
  const from = page.activeElement as HTMLElement;
  const parts = [...page.querySelectorAll(PARTS)];
  const at = parts.findIndex((part) => part.contains(from));
  const ahead = by > 0 ? parts.slice(at + 1) : parts.slice(0, at < 0 ? parts.length : at).reverse();
  const controls = ahead.flatMap((part) => [...part.querySelectorAll<HTMLElement>("button, input, select, textarea")]);
  // What is greyed out or hidden doesn't take it.
  const isThere = controls.some((control) => {
    control.focus();
    return page.activeElement === control;
  });
  if (!isThere) from.blur();
}
