import { DestroyRef, Directive, ElementRef, afterNextRender, inject, input } from "@angular/core";
import { returnKeyboard } from "./mouse-and-keyboard";

/** Puts the keyboard into a field the moment it is shown, its text selected, so that typing replaces it; and back once the field goes. */
@Directive({ selector: "[wenuFocusHere]" })
export class FocusHere {
  readonly selectAll = input(true, { alias: "wenuFocusHere", transform: (value: unknown) => value !== false });

  constructor() {
    returnKeyboard();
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
