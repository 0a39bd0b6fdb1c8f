import { NgTemplateOutlet } from "@angular/common";
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from "@angular/core";
import { PickImage } from "../../../media/pick-image.service";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { PLATFORM_BRIDGE } from "../../../state/platform-bridge";
import { Entry } from "../../../ui/entry.directive";
import { Slider } from "../../../ui/slider.component";
import { ColorField } from "../../color-field.component";
import { EffectLayer } from "./effect-layer.component";

/** Strokes, shadows and the gradient of the selected element. */
@Component({
  selector: "wenu-effects",
  imports: [ColorField, EffectLayer, Entry, NgTemplateOutlet, Slider],
  templateUrl: "./effects.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EffectsPanel {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  private readonly pick = inject(PickImage);
  protected readonly number = Number;
  protected readonly canPickImage = Boolean(inject(PLATFORM_BRIDGE).addImage);
  /** A picture to paint the stroke with is being chosen. */
  protected readonly picking = signal(false);

  /** Its stroke follows what can be seen of it. */
  protected readonly picture = computed(() => {
    const { type, zunType } = this.sel();
    return type === "image" || type === "imagePattern" || (type === "group" && zunType === "shape");
  });

  protected readonly styles = [
    { value: "linear", label: "Linear" },
    { value: "linear_3_colors", label: "Linear, three colours" },
    { value: "radial", label: "Radial" },
  ];
  protected readonly colours = [
    { key: "start", label: "From" },
    { key: "middle", label: "Through" },
    { key: "end", label: "To" },
  ] as const;

  protected async pickPattern(): Promise<void> {
    this.picking.set(true);
    const picture = await this.pick.choose();
    if (picture) await this.bridge.setStrokePattern(picture.url);
    this.picking.set(false);
  }

  protected paint(key: "start" | "middle" | "end", colour: string, commit = true): void {
    this.bridge.setGradient({ [key]: colour }, commit);
  }
}
