import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { Slider } from "../../../ui/slider.component";
import { BLEND_GROUPS, BLEND_MODES } from "./blend-modes";

/** How far the element lets through what lies under it, and how it mixes with that. */
@Component({
  selector: "wenu-blend-controls",
  imports: [Slider],
  template: `
    @let blend = sel().blend;
    <wenu-slider label="Opacity" unit="%" cls="opacity" [max]="1" [step]="0.01" [scale]="100" [value]="sel().opacity"
      (live)="bridge.apply({ opacity: $event }, false)" (commit)="bridge.apply({ opacity: $event })" />
    <label>
      Blend mode
      <select #mode class="blend-mode" (change)="bridge.setBlendMode(modes[mode.selectedIndex]!.op)">
        @for (group of groups; track group.label) {
          <optgroup [label]="group.label">
            @for (entry of group.modes; track entry.op) { <option [value]="entry.op" [selected]="entry.op === blend.op">{{ entry.label }}</option> }
          </optgroup>
        }
        @if (!listed()) { <option hidden selected></option> }
      </select>
    </label>
    <label>
      In download
      <select #download class="blend-download" (change)="bridge.setDownloadBlendMode(download.value ? 'destination-out' : null)">
        <option value="" [selected]="blend.download === null">None</option>
        <option value="destination-out" [selected]="blend.download === 'destination-out'">Cut out (destination-out)</option>
      </select>
    </label>
    <p class="hint">"In download" applies to a PNG exported with a transparent background.</p>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BlendControls {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  protected readonly groups = BLEND_GROUPS;
  protected readonly modes = BLEND_MODES;
  protected readonly listed = computed(() => BLEND_MODES.some((mode) => mode.op === this.sel().blend.op));
}
