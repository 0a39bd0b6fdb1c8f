import { ChangeDetectionStrategy, Component, computed, inject } from "@angular/core";
import { pageSeconds, timelineSeconds } from "@wenucraft/design-format";
import { PAGE_EFFECTS } from "../../motion/animations";
import { PreviewState } from "../../motion/preview.service";
import { DesignStore } from "../../state/design-store";
import { Slider } from "../../ui/slider.component";

/** How the elements of the open page enter, and how long it plays. */
@Component({
  selector: "wenu-motion-controls",
  imports: [Slider],
  template: `
    <label>
      Effect
      <select #effect class="page-effect" (change)="store.setPageMotion({ effect: effect.value || null })">
        <option value="" [selected]="!store.page()?.effect">None — a still page</option>
        @for (offer of effects; track offer.id) { <option [value]="offer.id" [selected]="offer.id === store.page()?.effect">{{ offer.name }}</option> }
      </select>
    </label>
    <wenu-slider label="Duration" unit="s" cls="page-time" [min]="1" [max]="30" [value]="seconds()" (live)="store.setPageMotion({ time: $event })" (commit)="store.setPageMotion({ time: $event })" />
    <p class="hint">The video is {{ total() }} s: {{ pageTimes() }}.</p>
    <div class="row"><button type="button" class="preview" (click)="preview.open.set(true)">▶ Preview</button></div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MotionControls {
  protected readonly store = inject(DesignStore);
  protected readonly preview = inject(PreviewState);
  protected readonly effects = PAGE_EFFECTS;

  private readonly pages = computed(() => this.store.document()?.pages ?? []);
  protected readonly seconds = computed(() => pageSeconds(this.store.page()));
  protected readonly total = computed(() => timelineSeconds({ pages: this.pages() }));
  protected readonly pageTimes = computed(() => (this.pages().length > 1 ? this.pages().map((page) => `${pageSeconds(page)} s`).join(" + ") : "one page"));
}
