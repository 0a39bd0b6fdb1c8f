import { DestroyRef, DOCUMENT, ElementRef, inject } from "@angular/core";

/**
 * Closes a pop-up when a press lands outside it. Call it while a component is being created.
 * The press goes on to what it landed on, so closing a menu and picking another element is one press.
 */
export function closeWhenClickedAway(isOpen: () => boolean, close: () => void, options: { host?: HTMLElement } = {}): void {
  const page = inject(DOCUMENT);
  const host = options.host ?? inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  const pressed = (event: Event): void => {
    if (!isOpen()) return;
    const path = event.composedPath?.() ?? [];
    const inside = path.length > 0 ? path.includes(host) : event.target !== null && host.contains(event.target as Node);
    if (!inside) close();
  };
  page.addEventListener("pointerdown", pressed, true);
  inject(DestroyRef).onDestroy(() => page.removeEventListener("pointerdown", pressed, true));
}
