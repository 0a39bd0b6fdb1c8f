import { ChangeDetectionStrategy, Component, DestroyRef, ElementRef, afterNextRender, inject, output } from "@angular/core";

/** Stands at the end of a long list, and asks for more of it as its end comes into sight. */
@Component({ selector: "wenu-more-in-sight", template: "", styles: ":host { display: block; height: 1px }", changeDetection: ChangeDetectionStrategy.OnPush })
export class MoreInSight {
  readonly more = output();

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    const observer = new IntersectionObserver(([entry]) => entry!.isIntersecting && this.more.emit(), { rootMargin: "600px" });
    afterNextRender(() => observer.observe(nativeElement));
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }
}
