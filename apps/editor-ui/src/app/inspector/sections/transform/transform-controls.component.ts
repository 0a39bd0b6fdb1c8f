/*
 * Shows the selected element's place, size and angle, and sends each edit straight to the bridge.
 * The boxes hand over text, which becomes a number on the way: sizes go to `setSize` together with
 * the ratio switch, position and angle go to `apply`. The panel keeps no values of its own, so
 * what it shows comes from `sel`.
 */
import { ChangeDetectionStrategy, Component, inject, input } from "@angular/core";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { angleWithin } from "../../../ui/angle";
import { Entry } from "../../../ui/entry.directive";
import { Icon } from "../../../ui/icon.component";
import { Slider } from "../../../ui/slider.component";
import { SizeHabit } from "./size-habit";

/** The element's position, size and angle as numbers. */
@Component({
  selector: "wenu-transform-controls",
  imports: [Entry, Icon, Slider],
  template: `
    @let it = sel();
    @let fixedHeight = it.type === "textbox";
    <div class="pair">
      <label><span>X</span><input type="number" [wenuEntry]="it.left" (entry)="move('left', $event)"></label>
      <label><span>Y</span><input type="number" [wenuEntry]="it.top" (entry)="move('top', $event)"></label>
    </div>
    <div class="pair size">
      <label><span>W</span><input type="number" min="1" [wenuEntry]="it.width" (entry)="bridge.setSize({ width: number($event) }, keepRatio())"></label>
      <label [title]="fixedHeight ? 'A text box grows with its text' : ''">
        <span>H</span><input type="number" min="1" [disabled]="fixedHeight" [title]="fixedHeight ? 'A text box grows with its text' : ''" [wenuEntry]="it.height" (entry)="bridge.setSize({ height: number($event) }, keepRatio())">
      </label>
      <button type="button" class="icon lock" [class.on]="keepRatio()" [attr.aria-pressed]="keepRatio()"
        [title]="keepRatio() ? 'Width and height change together' : 'Width and height change separately'" (click)="keepRatio.set(!keepRatio())"><wenu-icon name="keep-ratio" /></button>
    </div>
    <wenu-slider label="Rotation" unit="°" [min]="-180" [max]="180" [value]="angleWithin(-180, 180, it.angle)" (live)="bridge.apply({ angle: $event }, false)" (commit)="bridge.apply({ angle: $event })" />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TransformControls {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  /**
   * This is the service's own signal, so a click on the lock changes it for everyone who shares
   * that instance. `SizeHabit` isn't provided in root: an injector above this component has to
   * provide it.
   */
  protected readonly keepRatio = inject(SizeHabit).keepRatio;
  /**
   * A template sees only members of its class, so the global function and the imported one below
   * each need a field.
   */
  protected readonly number = Number;
  protected readonly angleWithin = angleWithin;

  /** An emptied box asks for nothing. */
  protected move(edge: "left" | "top", text: string): void {
    // `Number("")` is 0, so without this check clearing the X box would move the element to 0. A
    // typed "0" still passes, as the comparison is between texts.
    if (text !== "") this.bridge.apply({ [edge]: Number(text) });
  }
}
