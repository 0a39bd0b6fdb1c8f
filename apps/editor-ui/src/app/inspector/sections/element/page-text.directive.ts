import { Directive, ElementRef, computed, effect, inject } from "@angular/core";
import { tidyPastedText } from "@wenucraft/canvas-engine";
import { CanvasBridge } from "../../../state/canvas-bridge";

/** A field for the words of the selected element: each letter is on the page at once, and undo is the page's. */
@Directive({
  selector: "textarea[wenuPageText]",
  host: { "data-on-page": "", "(focus)": "field.value = words()", "(blur)": "field.value = words()", "(keydown.escape)": "field.blur()", "(document:dblclick)": "typeBent($event)" },
})
export class PageText {
  private readonly bridge = inject(CanvasBridge);
  /** From the page itself: on a busy computer the screens follow later, and another element's words would be typed on. */
  protected readonly words = computed(() => this.bridge.selection()?.text ?? "");
  protected readonly field = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;

  constructor() {
    const { bridge, field } = this;
    tidyPastedText(field);
    field.addEventListener("input", () => bridge.apply({ text: field.value, caret: field.selectionEnd }, "typed"));
    bridge.typeBeside(field);
    effect(() => {
      // What is typed stays as it was typed, also where the element turns it into capitals: so does the caret.
      const isTyped = field.matches(":focus") && field.value.toUpperCase() === this.words().toUpperCase();
      if (!isTyped) field.value = this.words();
    });
  }

  /** Bent texts have no caret on the page: the next key would be for the whole element, and Backspace would delete it. */
  protected typeBent({ target }: Event): void {
    const { type = "", locked } = this.bridge.selection() ?? {};
    if (locked || !["curvedText", "textPath"].includes(type) || !(target as Element).matches("wenu-canvas canvas")) return;
    this.field.focus();
    this.field.select();
  }
}
