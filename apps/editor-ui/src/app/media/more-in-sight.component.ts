import { ChangeDetectionStrategy, Component, DestroyRef, ElementRef, afterNextRender, inject, output } from "@angular/core";
import { lookAgain, watchSight } from "./near-sight";

/** Stands at the end of a long list, and asks for more of it as its end comes into sight. */
@Component({ selector: "wenu-more-in-sight", template: "", styles: ":host { display: block; height: 1px }", changeDetection: ChangeDetectionStrategy.OnPush })
export class MoreInSight {
  readonly more = output();

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    const life = inject(DestroyRef);
    afterNextRender(() => {
      const stop = watchSight(nativeElement, (isNear) => {
        if (!isNear) return;
        this.more.emit();
        // It may be in sight still.
        lookAgain(nativeElement);
      });
      life.onDestroy(stop);
    });
  }
}
