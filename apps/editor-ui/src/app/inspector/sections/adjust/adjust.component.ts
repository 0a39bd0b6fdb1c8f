import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from "@angular/core";
import { PickImage } from "../../../media/pick-image.service";
import { CanvasBridge, type SelectionSummary } from "../../../state/canvas-bridge";
import { PLATFORM_BRIDGE } from "../../../state/platform-bridge";
import { messageOf } from "../../../ui/message-of";
import { Slider } from "../../../ui/slider.component";
import { ColorField } from "../../color-field.component";
import { OVERLAY_MODES, TONES, type ToneKey } from "./tones";

/** How the selected picture is filtered. */
@Component({
  selector: "wenu-adjustments",
  imports: [ColorField, Slider],
  templateUrl: "./adjust.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdjustmentsPanel {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  private readonly pick = inject(PickImage);

  protected readonly sliders = TONES;
  protected readonly modeGroups = OVERLAY_MODES;
  protected readonly canPick = Boolean(inject(PLATFORM_BRIDGE).addImage);
  /** A picture to blend in is being chosen or loaded. */
  protected readonly busy = signal(false);
  protected readonly blendError = signal<string | null>(null);

  protected readonly adj = computed(() => this.sel().adjustments!);
  protected readonly knowsMode = computed(() => OVERLAY_MODES.some(({ modes }) => modes.some(({ value }) => value === this.adj().tint.mode)));

  protected set(key: ToneKey, value: number, commit = true): void {
    this.bridge.setAdjustments({ [key]: value }, commit);
  }

  protected async toggleBlend(box: HTMLInputElement): Promise<void> {
    if (box.checked) await this.chooseBlend();
    else this.bridge.removeBlendImage();
    // Nothing may have been chosen.
    box.checked = this.bridge.selection()?.adjustments?.blend.on ?? false;
  }

  protected async chooseBlend(): Promise<void> {
    this.busy.set(true);
    this.blendError.set(null);
    try {
      await this.bridge.setBlendImage(this.pick.choose());
    } catch (error) {
      this.blendError.set(`Could not blend the image: ${messageOf(error)}`);
    } finally {
      this.busy.set(false);
    }
  }
}
