import { ApplicationRef, Directive, ElementRef, afterRenderEffect, inject, input, output, signal } from "@angular/core";
import { decimalPoint } from "./decimal-point";

/**
 * A box to type a value into. Each finished entry is handed over once, though Enter and leaving the box both finish it;
 * then the box shows the value again, which may not be what was typed.
 */
@Directive({
  selector: "input[wenuEntry]",
  host: { "(beforeinput)": "decimalPoint($event)", "(input)": "typed($event)", "(change)": "finish()", "(blur)": "finish()", "(keydown.enter)": "finish()", "(keydown.escape)": "giveUp()", "(dblclick)": "box.select()" },
})
export class Entry {
  /** What the box shows while nobody types. */
  readonly wenuEntry = input.required<string | number>();
  readonly entry = output<string>();

  private readonly app = inject(ApplicationRef);
  protected readonly box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  protected readonly decimalPoint = decimalPoint;
  private readonly finished = signal(0);
  private settled = "";
  /** A number that is typed counts though the box showed it before: it shows rounded ones. One that is only taken back asks for nothing. */
  private isTyped = false;

  constructor() {
    afterRenderEffect(() => {
      this.finished();
      const value = String(this.wenuEntry());
      // What was typed counts already, but whoever only looks at another window goes on typing.
      if (document.hasFocus() || document.activeElement !== this.box) this.settled = this.box.value = value;
    });
  }

  protected typed(event: Event): void {
    this.isTyped = this.box.type === "number" && String((event as InputEvent).inputType).startsWith("insert");
  }

  protected finish(): void {
    this.finished.update((count) => count + 1);
    const goesOn = document.hasFocus() && document.activeElement === this.box;
    // Shown before the key or press that ended it does more: Tab chooses all of the next box. Not at once, for a rendering may be what takes the box away.
    queueMicrotask(() => {
      this.app.tick();
      // Whoever tries one value after the other types the next one at once: it replaces this one.
      if (goesOn) this.box.select();
    });
    const text = this.box.value;
    if (text === this.settled && !this.isTyped) return;
    this.isTyped = false;
    this.settled = text;
    this.entry.emit(text);
  }

  /** What was typed is dropped. */
  protected giveUp(): void {
    this.box.value = this.settled;
    this.isTyped = false;
    this.box.blur();
  }
}
