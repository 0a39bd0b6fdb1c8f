import { Directive, ElementRef, afterRenderEffect, inject, input, output, signal } from "@angular/core";

/**
 * A box to type a value into. Each finished entry is handed over once, though Enter and leaving the box both finish it;
 * then the box shows the value again, which may not be what was typed.
 */
@Directive({
  selector: "input[wenuEntry]",
  host: { "(beforeinput)": "decimalPoint($event)", "(change)": "finish()", "(keydown.enter)": "finish()" },
})
export class Entry {
  /** What the box shows while nobody types. */
  readonly wenuEntry = input.required<string | number>();
  readonly entry = output<string>();

  private readonly box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly finished = signal(0);
  private settled = "";

  constructor() {
    afterRenderEffect(() => {
      this.finished();
      this.settled = this.box.value = String(this.wenuEntry());
    });
  }

  protected finish(): void {
    const text = this.box.value;
    if (text === this.settled) return;
    this.settled = text;
    this.entry.emit(text);
    this.finished.update((count) => count + 1);
  }

  /** Number boxes refuse a comma in most languages: one that is typed or pasted is the decimal point. */
  protected decimalPoint(event: InputEvent): void {
    if (this.box.type !== "number" || !event.data?.includes(",")) return;
    event.preventDefault();
    document.execCommand("insertText", false, event.data.replace(",", "."));
  }
}
