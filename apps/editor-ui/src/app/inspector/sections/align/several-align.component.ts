import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { CanvasBridge } from "../../../state/canvas-bridge";
import { Icon } from "../../../ui/icon.component";
import type { IconName } from "../../../ui/icons";

type Edges = { edge: Parameters<CanvasBridge["alignSelected"]>[0]; icon: IconName; title: string }[];

const ROWS: { label: string; edges: Edges }[] = [
  {
    label: "Horizontal",
    edges: [
      { edge: "left", icon: "align-left-edge", title: "Align left edges (⌥A)" },
      { edge: "center", icon: "align-centre-h", title: "Align centres horizontally (⌥H)" },
      { edge: "right", icon: "align-right-edge", title: "Align right edges (⌥D)" },
    ],
  },
  {
    label: "Vertical",
    edges: [
      { edge: "top", icon: "align-top-edge", title: "Align top edges (⌥W)" },
      { edge: "middle", icon: "align-centre-v", title: "Align centres vertically (⌥V)" },
      { edge: "bottom", icon: "align-bottom-edge", title: "Align bottom edges (⌥S)" },
    ],
  },
];

/** Lines several elements up with each other, spreads them out and groups them. */
@Component({
  selector: "wenu-several-align",
  imports: [Icon],
  template: `
    @for (row of rows; track row.label) {
      <h3 class="sub">{{ row.label }}</h3>
      <div class="row icons">
        @for (item of row.edges; track item.edge) {
          <button type="button" [title]="item.title" (click)="bridge.alignSelected(item.edge)"><wenu-icon [name]="item.icon" /></button>
        }
      </div>
    }
    <h3 class="sub">Distribute spacing</h3>
    <div class="row">
      <button type="button" class="dist-space-h" title="Equal gaps between the elements, left to right (⇧⌥H)" [disabled]="few()" (click)="bridge.distributeSelected('horizontal')"><wenu-icon name="distribute-h" />Horizontal</button>
      <button type="button" class="dist-space-v" title="Equal gaps between the elements, top to bottom (⇧⌥V)" [disabled]="few()" (click)="bridge.distributeSelected('vertical')"><wenu-icon name="distribute-v" />Vertical</button>
    </div>
    <h3 class="sub">Distribute centres</h3>
    <div class="row">
      <button type="button" class="dist-centre-h" title="Centres at equal steps, left to right" [disabled]="few()" (click)="bridge.distributeCentres('horizontal')"><wenu-icon name="distribute-h" />Horizontal</button>
      <button type="button" class="dist-centre-v" title="Centres at equal steps, top to bottom" [disabled]="few()" (click)="bridge.distributeCentres('vertical')"><wenu-icon name="distribute-v" />Vertical</button>
    </div>
    @if (few()) { <p class="hint">Select three or more to distribute.</p> }
    <div class="row"><button type="button" title="Group (⌘G)" (click)="bridge.group()">Group</button></div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SeveralAlign {
  readonly count = input.required<number>();
  protected readonly bridge = inject(CanvasBridge);
  protected readonly rows = ROWS;
  protected readonly few = computed(() => this.count() < 3);
}
