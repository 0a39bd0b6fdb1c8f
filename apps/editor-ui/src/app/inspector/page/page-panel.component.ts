import { ChangeDetectionStrategy, Component, computed, inject } from "@angular/core";
import { CanvasBridge } from "../../state/canvas-bridge";
import { DesignStore } from "../../state/design-store";
import { joined } from "../joined";
import { Section } from "../section.component";
import { BackgroundControls } from "./background-controls.component";
import { GuideControls } from "./guide-controls.component";

/** What the inspector shows while nothing is selected: the page itself. */
@Component({
  selector: "wenu-page-panel",
  imports: [BackgroundControls, GuideControls, Section],
  template: `
    @if (store.page()) {
      <p class="hint nothing">Nothing selected. Click an element to edit it.</p>
      <wenu-section key="background" [title]="'Page ' + (store.pageIndex() + 1) + ' · background'" [summary]="backgroundSummary()"><wenu-background-controls /></wenu-section>
      <wenu-section key="guides" title="Guides" [summary]="guideSummary()"><wenu-guide-controls /></wenu-section>
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PagePanel {
  private readonly bridge = inject(CanvasBridge);
  protected readonly store = inject(DesignStore);

  protected readonly backgroundSummary = computed(() => joined(this.bridge.background().color, this.bridge.background().image && "image"));
  protected readonly guideSummary = computed(() => {
    const { v, h, show } = this.bridge.guides();
    const count = v.length + h.length;
    return count === 0 ? "" : joined(`${count} guide${count === 1 ? "" : "s"}`, !show && "hidden");
  });
}
