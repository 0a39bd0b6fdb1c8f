import { ChangeDetectionStrategy, Component, computed, inject } from "@angular/core";
import { CanvasBridge } from "../../state/canvas-bridge";
import { Drawn } from "../../ui/drawn";
import { NumberBox } from "../../ui/number-box.directive";
import { PageGuides } from "./page-guides";

/** Lines to lay elements out by: whether they show and catch, and where they are. */
@Component({
  selector: "wenu-guide-controls",
  imports: [Drawn, NumberBox],
  providers: [PageGuides],
  template: `
    @let lines = guides.settings();
    <div>
      <label class="check"><input #show type="checkbox" class="guides-show" [checked]="lines.show" (change)="bridge.setGuides({ show: show.checked })">Show guides</label>
      <label class="check"><input #snap type="checkbox" class="guides-snap" [checked]="lines.snap" (change)="bridge.setGuides({ snap: snap.checked })">Snap to guides</label>
    </div>
    <div class="row">
      <button type="button" class="guide-centre" title="Guides through the middle of the page" (click)="guides.addCentre()">Centre</button>
      <button type="button" class="guide-margin" [title]="'A safe margin ' + guides.marginLabel() + ' inside the edge'" (click)="guides.addMargins()">Safe margin</button>
    </div>
    <div class="add-guide">
      <select #axis class="guide-axis" aria-label="Direction">
        <option value="v">Vertical at x</option>
        <option value="h">Horizontal at y</option>
      </select>
      <input #position type="number" class="guide-pos" aria-label="Position" [wenuNumberBox]="guides.centreX()" (keydown.enter)="add(axis.value, position.value); position.select()">
      <button type="button" class="guide-add-btn" (click)="add(axis.value, position.value)">Add</button>
    </div>
    @if (chips().length) {
      <div class="guides">
        @for (chip of chips(); track chip.axis + chip.position) {
          <span class="guide-chip">{{ chip.axis === "v" ? "│" : "—" }} {{ chip.position }}<button type="button" title="Remove" aria-label="Remove" wenuDrawn="close" (click)="guides.remove(chip.axis, chip.position)">×</button></span>
        }
      </div>
      <div class="row"><button type="button" class="guides-clear" (click)="guides.set([], [])">Remove all</button></div>
    }
    <p class="hint">Positions in canvas pixels. Guides never print or export.</p>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GuideControls {
  protected readonly bridge = inject(CanvasBridge);
  protected readonly guides = inject(PageGuides);

  protected readonly chips = computed(() => {
    const { v, h } = this.guides.settings();
    return [...v.map((position) => ({ axis: "v" as const, position })), ...h.map((position) => ({ axis: "h" as const, position }))];
  });

  protected add(axis: string, position: string): void {
    this.guides.add(axis === "h" ? "h" : "v", Number(position));
  }
}
