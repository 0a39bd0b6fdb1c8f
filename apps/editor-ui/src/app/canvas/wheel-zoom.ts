import { Directive, ElementRef, inject } from "@angular/core";
import { DesignStore } from "../state/design-store";

/** Zooms towards the pointer with Control or Command and the wheel, or a pinch. A plain wheel scrolls. */
@Directive({ selector: "[wenuWheelZoom]", host: { "(wheel)": "zoom($event)" } })
export class WheelZoom {
  private readonly store = inject(DesignStore);
  private readonly board = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected zoom(event: WheelEvent): void {
    const canvas = this.board.querySelector("canvas");
    if (!canvas || !(event.ctrlKey || event.metaKey)) return;
    event.preventDefault();
    const { clientX, clientY } = event;
    const before = canvas.getBoundingClientRect();
    const across = before.width ? (clientX - before.left) / before.width : 0.5;
    const down = before.height ? (clientY - before.top) / before.height : 0.5;

    const zoom = this.store.zoom();
    const next = zoom * Math.exp(-event.deltaY * 0.0015);
    if (Math.abs(next - zoom) < 0.0001) return;
    this.store.setZoom(next);

    // The canvas has its new size by then: the same point of the page goes back under the pointer.
    requestAnimationFrame(() => {
      const after = canvas.getBoundingClientRect();
      this.board.scrollLeft += after.left + across * after.width - clientX;
      this.board.scrollTop += after.top + down * after.height - clientY;
    });
  }
}
