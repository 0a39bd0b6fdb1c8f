import { ChangeDetectionStrategy, Component, computed, inject } from "@angular/core";
import { pageSeconds } from "@wenucraft/design-format";
import { nameOf, PAGE_EFFECTS } from "../../motion/animations";
import { CanvasBridge } from "../../state/canvas-bridge";
import { DesignStore } from "../../state/design-store";
import { joined } from "../joined";
import { Section } from "../section.component";
import { BackgroundControls } from "./background-controls.component";
import { GuideControls } from "./guide-controls.component";
import { MotionControls } from "./motion-controls.component";
import { SoundtrackControls } from "./soundtrack-controls.component";

/** What the inspector shows while nothing is selected: the page itself. */
@Component({
  selector: "wenu-page-panel",
  imports: [BackgroundControls, GuideControls, MotionControls, Section, SoundtrackControls],
  template: `
    @if (store.page()) {
      <p class="hint nothing">Nothing selected. Click an element to edit it{{ store.isVideo() ? " or set how it moves" : "" }}.</p>
      <wenu-section key="background" [title]="'Page ' + (store.pageIndex() + 1) + ' · background'" [summary]="backgroundSummary()"><wenu-background-controls /></wenu-section>
      <wenu-section key="guides" title="Guides" [summary]="guideSummary()"><wenu-guide-controls /></wenu-section>
      @if (store.isVideo()) {
        <wenu-section key="page" [title]="'Page ' + (store.pageIndex() + 1) + ' · motion'" [summary]="motionSummary()"><wenu-motion-controls /></wenu-section>
        <wenu-section key="soundtrack" title="Soundtrack" [summary]="store.document()?.music?.name ?? ''"><wenu-soundtrack-controls /></wenu-section>
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PagePanel {
  private readonly bridge = inject(CanvasBridge);
  protected readonly store = inject(DesignStore);

  protected readonly backgroundSummary = computed(() => joined(this.bridge.background().color, this.bridge.background().image && "image"));
  protected readonly motionSummary = computed(() => {
    const effect = this.store.page()?.effect;
    return joined(effect ? nameOf(PAGE_EFFECTS, effect) : "Still", `${pageSeconds(this.store.page())} s`);
  });
  protected readonly guideSummary = computed(() => {
    const { v, h, show } = this.bridge.guides();
    const count = v.length + h.length;
    return count === 0 ? "" : joined(`${count} guide${count === 1 ? "" : "s"}`, !show && "hidden");
  });
}
