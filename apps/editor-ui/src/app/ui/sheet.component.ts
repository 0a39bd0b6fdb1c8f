import { ChangeDetectionStrategy, Component, type ElementRef, afterNextRender, input, output, viewChild } from "@angular/core";
import { isOpenList } from "./is-field";
import { returnKeyboard } from "./mouse-and-keyboard";

/**
 * A dialog over the whole window. While it is there, the browser keeps pointer and Tab inside it.
 * It closes by a press beside it, and by Escape only where a dialog asks for that.
 */
@Component({
  selector: "wenu-sheet",
  template: `
    <dialog #frame class="modal" role="presentation" closedby="none">
      <div class="scrim" (click)="closed.emit()"></div>
      <div class="sheet" role="dialog" aria-modal="true" tabindex="-1" autofocus [attr.aria-label]="label()" (keydown.escape)="escape($event)"><ng-content /></div>
    </dialog>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Sheet {
  readonly label = input.required<string>();
  readonly escapes = input(false);
  readonly closed = output();

  private readonly frame = viewChild.required<ElementRef<HTMLDialogElement>>("frame");

  constructor() {
    returnKeyboard();
    afterNextRender(() => this.frame().nativeElement.showModal());
  }

  protected escape({ target }: Event): void {
    if (this.escapes() && !isOpenList(target)) this.closed.emit();
  }
}
