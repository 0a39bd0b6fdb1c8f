import { Directive, ElementRef, effect, inject, input } from "@angular/core";
import { CanvasBridge } from "../../../state/canvas-bridge";

/** A field for the words of the selected element: each letter is on the page at once, and undo is the page's. */
@Directive({ selector: "textarea[wenuPageText]", host: { "data-on-page": "", "(blur)": "field.value = words()", "(keydown.escape)": "field.blur()" } })
export class PageText {
  readonly words = input.required<string>({ alias: "wenuPageText" });
  protected readonly field = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;

  constructor() {
    const { field } = this;
    const bridge = inject(CanvasBridge);
    field.addEventListener("input", () => bridge.apply({ text: field.value, caret: field.selectionEnd }, "typed"));
    bridge.typeBeside(field);
    effect(() => {
      // What is typed stays as it was typed, also where the element turns it into capitals: so does the caret.
      const isTyped = field.matches(":focus") && field.value.toUpperCase() === this.words().toUpperCase();
      if (!isTyped) field.value = this.words();
    });
  }
}
