import { ChangeDetectionStrategy, Component, inject, input } from "@angular/core";
import { CanvasBridge, type PageAlignment, type SelectionSummary } from "../../../state/canvas-bridge";
import { Drawn } from "../../../ui/drawn";
import { Icon } from "../../../ui/icon.component";
import type { IconName } from "../../../ui/icons";

type Row = { to: PageAlignment; icon: IconName; title: string }[];

const ACROSS: Row = [
  { to: "left", icon: "align-left-edge", title: "Align to the left of the page (⌥A)" },
  { to: "horizontal_center", icon: "align-centre-h", title: "Centre horizontally (⌥H)" },
  { to: "right", icon: "align-right-edge", title: "Align to the right of the page (⌥D)" },
];
const DOWN: Row = [
  { to: "top", icon: "align-top-edge", title: "Align to the top of the page (⌥W)" },
  { to: "vertical_center", icon: "align-centre-v", title: "Centre vertically (⌥V)" },
  { to: "bottom", icon: "align-bottom-edge", title: "Align to the bottom of the page (⌥S)" },
];

/** Places one element on the page, turns it and mirrors it. */
@Component({
  selector: "wenu-place-controls",
  imports: [Drawn, Icon],
  template: `
    <div class="row icons">
      @for (edge of across; track edge.to) {
        <button type="button" [title]="edge.title" (click)="bridge.alignToPage(edge.to)"><wenu-icon [name]="edge.icon" /></button>
      }
      <button type="button" wenuDrawn="centre-on-page" title="Centre on the page" (click)="bridge.alignToPage('center_both')">⌖</button>
    </div>
    <div class="row icons">
      @for (edge of down; track edge.to) {
        <button type="button" [title]="edge.title" (click)="bridge.alignToPage(edge.to)"><wenu-icon [name]="edge.icon" /></button>
      }
    </div>
    <h3 class="sub">Rotate and flip</h3>
    <div class="row icons">
      <button type="button" title="Rotate 90° left" (click)="bridge.rotateBy(-90)"><wenu-icon name="rotate-left" /></button>
      <button type="button" title="Rotate 90° right" (click)="bridge.rotateBy(90)"><wenu-icon name="rotate-right" /></button>
      <button type="button" title="Flip horizontally" [class.on]="sel().flipX" [attr.aria-pressed]="sel().flipX" (click)="bridge.flip('x')"><wenu-icon name="flip-horizontally" /></button>
      <button type="button" title="Flip vertically" [class.on]="sel().flipY" [attr.aria-pressed]="sel().flipY" (click)="bridge.flip('y')"><wenu-icon name="flip-vertically" /></button>
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PlaceControls {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  protected readonly across = ACROSS;
  protected readonly down = DOWN;
}
