import { ChangeDetectionStrategy, Component, DestroyRef, ElementRef, afterNextRender, inject, input, output, viewChild } from "@angular/core";

const MARGIN = 6;

/** A menu at a button, whole inside the window wherever the button is. Nothing around it may be transformed or contained. */
@Component({
  selector: "wenu-popup-menu",
  template: `
    <div class="scrim clear" (click)="closed.emit()"></div>
    <div #menu class="menu" role="menu"><ng-content /></div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PopupMenu {
  /** The button's place in the window. */
  readonly at = input.required<DOMRect>();
  /** The edges that lie in one line. */
  readonly align = input<"left" | "right">("left");
  readonly closed = output();

  private readonly menu = viewChild.required<ElementRef<HTMLElement>>("menu");

  constructor() {
    afterNextRender(() => this.place());
    const escape = (event: KeyboardEvent) => {
      if (event.key !== "Escape") return;
      event.stopPropagation();
      this.closed.emit();
    };
    window.addEventListener("keydown", escape, true);
    inject(DestroyRef).onDestroy(() => window.removeEventListener("keydown", escape, true));
  }

  private place(): void {
    const menu = this.menu().nativeElement;
    const { offsetWidth: width, offsetHeight: height } = menu;
    const { left, right, top, bottom } = this.at();
    const within = (value: number, size: number, limit: number) => Math.max(MARGIN, Math.min(value, limit - size - MARGIN));
    const isRoomBelow = bottom + height + MARGIN <= innerHeight;
    menu.style.left = `${within(this.align() === "left" ? left : right - width, width, innerWidth)}px`;
    menu.style.top = `${within(isRoomBelow ? bottom + 2 : top - height, height, innerHeight)}px`;
  }
}
