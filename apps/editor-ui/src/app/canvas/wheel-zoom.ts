import { Directive, inject, output } from "@angular/core";
import { DesignStore } from "../state/design-store";

export interface ZoomStep {
  zoom: number;
  /** The point of the window that keeps its place. */
  x: number;
  y: number;
}

/** Zooms towards the pointer with Control or Command and the wheel, or a pinch. A plain wheel scrolls. */
@Directive({ selector: "[wenuWheelZoom]", host: { "(wheel)": "zoom($event)" } })
export class WheelZoom {
  private readonly store = inject(DesignStore);
  readonly zoomed = output<ZoomStep>();

  protected zoom(event: WheelEvent): void {
    if (!(event.ctrlKey || event.metaKey)) return;
    event.preventDefault();
    const zoom = this.store.zoom();
    const next = zoom * Math.exp(-event.deltaY * 0.0015);
    if (Math.abs(next - zoom) >= 0.0001) this.zoomed.emit({ zoom: next, x: event.clientX, y: event.clientY });
  }
}
