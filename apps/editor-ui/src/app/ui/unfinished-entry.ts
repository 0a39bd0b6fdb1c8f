import { DOCUMENT, Injectable, inject, signal } from "@angular/core";
import { isPageField } from "./is-field";

/** The field that a person is typing into, until the entry is finished: what stands there is in no design yet. */
@Injectable({ providedIn: "root" })
export class UnfinishedEntry {
  private readonly field = signal<EventTarget | null>(null);
  readonly at = this.field.asReadonly();
  /** The box of a number or a colour that Enter finished, until it is used again. */
  entered: HTMLInputElement | null = null;

  constructor() {
    const page = inject(DOCUMENT);
    page.addEventListener("input", ({ target }) => this.field.set(isPageField(target) ? null : target), true);
    for (const end of ["change", "focusout"]) page.addEventListener(end, () => this.field.set(null), true);
    for (const use of ["input", "pointerdown", "focusout"]) page.addEventListener(use, () => (this.entered = null), true);
    // A menu's search keeps the keyboard while something is picked there.
    page.addEventListener("click", ({ target }) => (target as Element).closest("[role=option]") && this.field.set(null), true);
    // Without a change when the same value was typed again.
    page.addEventListener("keydown", ({ key, isComposing, target }) => {
      if (key !== "Enter" || isComposing || !(target instanceof HTMLInputElement)) return;
      this.field.set(null);
      if (target.matches("[type=number], .hex")) this.entered = target;
    }, true);
  }
}
