import { ChangeDetectionStrategy, Component, inject, input } from "@angular/core";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { Slider } from "../../../ui/slider.component";

/** A text that repeats another one. */
@Component({
  selector: "wenu-follow",
  imports: [Slider],
  template: `
    @if (sel().follow; as follow) {
      <label>
        Follows
        <select #leader class="follow" (change)="bridge.setFollow({ leaderId: leader.value || null })">
          <option value="" [selected]="follow.leaderId === null">Nothing</option>
          @for (text of follow.leaders; track text.id) { <option [value]="text.id" [selected]="text.id === follow.leaderId">{{ text.name }}</option> }
        </select>
      </label>
      @if (follow.leaderId !== null) {
        <wenu-slider label="Size" unit="%" [max]="200" [value]="follow.percent" (live)="bridge.setFollow({ percent: $event }, false)" (commit)="bridge.setFollow({ percent: $event })" />
        <p class="hint">Copies that text, font and size and stays centred on it; keeps its own colour, stroke and shadow.</p>
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Follow {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
}
