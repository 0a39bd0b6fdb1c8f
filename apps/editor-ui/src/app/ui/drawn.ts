import { Directive, computed, input } from "@angular/core";
import { type IconName, strokesOf } from "./icons";

/** Draws a symbol in place of the element's own character (▾, ×, ⌖), whose look differs from system to system. */
@Directive({ selector: "[wenuDrawn]", host: { class: "drawn", "[style.--draw]": "draw()" } })
export class Drawn {
  readonly wenuDrawn = input.required<IconName>();

  protected readonly draw = computed(() => {
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="black" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round">${strokesOf(this.wenuDrawn())}</svg>`;
    return `url("data:image/svg+xml,${encodeURIComponent(svg)}")`;
  });
}
