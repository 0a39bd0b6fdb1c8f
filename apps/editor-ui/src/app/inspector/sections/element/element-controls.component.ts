import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { ColorField } from "../../color-field.component";
import { Slider } from "../../../ui/slider.component";
import { TextStylePanel } from "../../text-style.component";
import { PageText } from "./page-text.directive";
import { PictureButtons } from "./picture-buttons.component";

/** The selected element's text, colour and picture. */
@Component({
  selector: "wenu-element-controls",
  imports: [ColorField, PageText, PictureButtons, Slider, TextStylePanel],
  template: `
    @let it = sel();
    @if (it.text !== null) {
      <textarea class="text-content" rows="3" dir="auto" aria-label="Text" wenuPageText></textarea>
    }
    @if (it.textStyle) { <wenu-text-style /> }
    @if (showsColour()) {
      <div class="colour">
        @if (it.textStyle?.range) {
          <span class="sub">Colour of selection</span>
        } @else if (it.textStyle?.mixedColor) {
          <span class="sub" title="Picking one recolours all of it; select characters on the canvas to colour just those.">Several colours</span>
        } @else {
          <span class="sub">Colour</span>
        }
        @if (swatch(); as colour) {
          <wenu-color-field class="fill-colour" [value]="colour" [mixed]="it.textStyle?.mixedColor ?? it.mixed.includes('fill')" (preview)="bridge.apply({ fill: $event }, false)" (pick)="bridge.apply({ fill: $event })" />
          @if (it.masks.length > 0) {
            <p class="note">{{ it.masks.join(", ") }} is clipped to this shape, so what shows here is usually that, not this colour.</p>
          }
        } @else {
          <p class="note">{{ fillNote() }}</p>
        }
      </div>
    }
    @if (it.corners; as corners) {
      @if (corners.max > 0) {
        <wenu-slider label="Corner rounding" unit="px" cls="corner-radius" title="Drag the handle inside the top-left corner to do this on the board" [max]="corners.max" [value]="corners.radius"
          (live)="bridge.setCornerRadius($event, false)" (commit)="bridge.setCornerRadius($event)" />
        @if (corners.radius >= corners.max) { <p class="hint">Fully rounded — half the shorter side is as far as it goes.</p> }
      }
    }
    @if (canFillPage()) { <wenu-picture-buttons [sel]="it" /> }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ElementControls {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);

  /** A line has nothing to fill it with. */
  protected readonly canFillPage = computed(() => this.sel().type === "image" || (["image", "shape"].includes(this.sel().zunType) && this.sel().type !== "line"));
  /** A picture has colours of its own, repeated or not. */
  protected readonly showsColour = computed(() => this.sel().textStyle !== null || !["image", "imagePattern"].includes(this.sel().type));
  protected readonly swatch = computed(() => {
    const { fillKind, fill, textStyle } = this.sel();
    return fillKind === "color" ? (textStyle?.color ?? fill) : null;
  });
  protected readonly fillNote = computed(() => {
    const { fillKind } = this.sel();
    if (fillKind === "pattern") return "image pattern — not a flat colour";
    return fillKind === "gradient" ? "gradient — not a flat colour" : "none";
  });
}
