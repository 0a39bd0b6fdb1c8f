import { DestroyRef, Directive, ElementRef, afterNextRender, inject, input } from "@angular/core";

/** Puts the keyboard into a field the moment it is shown, its text selected, so that typing replaces it. */
@Directive({ selector: "[wenuFocusHere]" })
export class FocusHere {
  readonly selectAll = input(true, { alias: "wenuFocusHere", transform: (value: unknown) => value !== false });

  constructor() {
    const field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
    let frame = 0;
    afterNextRender(() => {
      frame = requestAnimationFrame(() => {
        if (!field.isConnected || field.disabled) return;
        field.focus({ preventScroll: true });
        if (this.selectAll()) field.select?.();
      });
    });
    inject(DestroyRef).onDestroy(() => cancelAnimationFrame(frame));
  }
}
