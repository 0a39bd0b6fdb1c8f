import { Directive, ElementRef, afterRenderEffect, inject, input, output } from "@angular/core";
import { decimalPoint } from "./decimal-point";

/** A number box that tells each keystroke. What is being typed ("5.", nothing at all) stays as it is while it means the value. */
@Directive({
  selector: "input[wenuNumberBox]",
  host: { "(beforeinput)": "point($event)", "(input)": "typed.emit(box.value)" },
})
export class NumberBox {
  readonly wenuNumberBox = input.required<number>();
  readonly typed = output<string>();

  protected readonly box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  protected readonly point = decimalPoint;

  constructor() {
    afterRenderEffect(() => {
      const value = this.wenuNumberBox();
      if (Number(this.box.value) !== value) this.box.value = String(value);
    });
  }
}
