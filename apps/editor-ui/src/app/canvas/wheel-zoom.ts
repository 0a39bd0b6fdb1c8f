import { Directive, ElementRef, inject } from "@angular/core";
import { DesignStore } from "../state/design-store";
import { holdPlace } from "./hold-place";

/** Zooms towards the pointer with Control or Command and the wheel, or a pinch. A plain wheel scrolls. */
@Directive({ selector: "[wenuWheelZoom]", host: { "(wheel)": "zoom($event)" } })
export class WheelZoom {
  private readonly store = inject(DesignStore);
  private readonly board = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected zoom(event: WheelEvent): void {
    const canvas = this.board.querySelector("canvas");
    if (!canvas || !(event.ctrlKey || event.metaKey)) return;
    event.preventDefault();
    const zoom = this.store.zoom();
    const next = zoom * Math.exp(-event.deltaY * 0.0015);
    if (Math.abs(next - zoom) < 0.0001) return;
    const putBack = holdPlace(this.board, canvas, event.clientX, event.clientY);
    this.store.setZoom(next);
    // The canvas has its new size by then.
    requestAnimationFrame(putBack);
  }
}
