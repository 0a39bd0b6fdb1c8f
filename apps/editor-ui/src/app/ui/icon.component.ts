import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { DomSanitizer } from "@angular/platform-browser";
import { type IconName, strokesOf } from "./icons";

/** A small line drawing in the colour of the text around it. */
@Component({
  selector: "wenu-icon",
  template: `<svg viewBox="0 0 24 24" [attr.width]="size()" [attr.height]="size()" fill="none" stroke="currentColor"
    stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true" [innerHTML]="strokes()"></svg>`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Icon {
  readonly name = input.required<IconName>();
  readonly size = input(16);

  private readonly sanitizer = inject(DomSanitizer);
  /** Trusted as it stands: the drawings are this program's own constants. */
  protected readonly strokes = computed(() => this.sanitizer.bypassSecurityTrustHtml(strokesOf(this.name())));
}
