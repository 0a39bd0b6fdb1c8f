import { Directive, ElementRef, inject, output } from "@angular/core";
import { CanvasBridge } from "../state/canvas-bridge";

/**
 * A colour of what is selected. Its chooser tries one colour after another; `chosen` is the one that is kept.
 * Given up, the browser sends the colour that the swatch had at first, which may have stood for several or for none.
 */
@Directive({
  selector: "input[type=color][wenuSwatch]",
  host: { class: "swatch", "(click)": "first = swatch.value", "(input)": "show()", "(change)": "keep()" },
})
export class Swatch {
  readonly tried = output<string>();
  readonly chosen = output<string>();
  readonly givenUp = output<void>();

  private readonly bridge = inject(CanvasBridge);
  protected readonly swatch = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  protected first = "";
  private putBack: Promise<void> | null = null;

  protected show(): void {
    if (this.swatch.value === this.first) this.putBack = this.bridge.giveUp().then(() => this.givenUp.emit());
    else this.tried.emit(this.swatch.value);
  }

  protected async keep(): Promise<void> {
    const colour = this.swatch.value;
    if (this.putBack) await this.putBack;
    this.chosen.emit(colour);
  }
}
