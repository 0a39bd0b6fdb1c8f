import { ChangeDetectionStrategy, Component, DestroyRef, ElementRef, afterNextRender, inject, output } from "@angular/core";

/** Far enough ahead that nobody comes to an end. The list scrolls inside a panel, where a root margin doesn't reach. */
const NEAR = { threshold: 0, scrollMargin: "600px" };

/** Stands at the end of a long list, and asks for more of it as its end comes into sight. */
@Component({ selector: "wenu-more-in-sight", template: "", styles: ":host { display: block; height: 1px }", changeDetection: ChangeDetectionStrategy.OnPush })
export class MoreInSight {
  readonly more = output();

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    const observer = new IntersectionObserver(([entry]) => {
      if (!entry!.isIntersecting) return;
      this.more.emit();
      look();
    }, NEAR);
    /** Asks anew where the end is: it may be in sight still, and Chromium overlooks it at times when a wheel scrolled there. */
    const look = () => {
      observer.unobserve(nativeElement);
      observer.observe(nativeElement);
    };
    afterNextRender(look);
    window.addEventListener("scrollend", look, true);
    inject(DestroyRef).onDestroy(() => {
      window.removeEventListener("scrollend", look, true);
      observer.disconnect();
    });
  }
}
