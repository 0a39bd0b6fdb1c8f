import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { ColorField } from "../../color-field.component";
import { TextStylePanel } from "../../text-style.component";

/** One colour and one type for all selected elements. */
@Component({
  selector: "wenu-several-style",
  imports: [ColorField, TextStylePanel],
  template: `
    <div class="colour">
      @if (isMixed()) { <span class="sub" title="Picking one colours all of them.">Several colours</span> } @else { <span class="sub">Colour</span> }
      <wenu-color-field class="fill-colour" [value]="sel().fill" [mixed]="isMixed()" (preview)="bridge.applyEach({ fill: $event }, false)" (pick)="bridge.applyEach({ fill: $event })" />
    </div>
    @if (sel().textStyle) { <wenu-text-style /> } @else { <p class="hint">No text selected, so there is no type to change.</p> }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SeveralStyle {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  protected readonly isMixed = computed(() => this.sel().mixed.includes("fill"));
}
