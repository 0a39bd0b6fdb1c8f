import { ChangeDetectionStrategy, Component, DestroyRef, ElementRef, afterNextRender, inject, input, output, viewChild } from "@angular/core";
import { returnKeyboard } from "./mouse-and-keyboard";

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
    returnKeyboard();
    afterNextRender(() => this.place());
    window.addEventListener("keydown", this.onKey, true);
    inject(DestroyRef).onDestroy(() => window.removeEventListener("keydown", this.onKey, true));
  }

  /** While a menu is open, keys are its own: Delete would take an element off the page. */
  private readonly onKey = (event: KeyboardEvent): void => {
    event.stopPropagation();
    const items = [...this.menu().nativeElement.querySelectorAll("button")];
    const at = items.indexOf(document.activeElement as HTMLButtonElement);
    if (event.key === "Enter" || event.key === " ") return;
    event.preventDefault();
    if (event.key === "ArrowDown") items[(at + 1) % items.length]?.focus();
    else if (event.key === "ArrowUp") items.at(Math.max(at, 0) - 1)?.focus();
    else if (event.key === "Escape" || event.key === "Tab") this.closed.emit();
  };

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
