import { Directive, ElementRef, inject } from "@angular/core";

/** Lets an ordinary mouse wheel scroll a one-line row of chips sideways. */
@Directive({ selector: "[wenuChipRow]", host: { "(wheel)": "scroll($event)" } })
export class ChipRow {
  private readonly row = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected scroll(event: WheelEvent): void {
    if (this.row.scrollWidth <= this.row.clientWidth) return;
    const by = Math.abs(event.deltaX) > Math.abs(event.deltaY) ? event.deltaX : event.deltaY;
    if (by === 0) return;
    event.preventDefault();
    this.row.scrollLeft += by;
  }
}
