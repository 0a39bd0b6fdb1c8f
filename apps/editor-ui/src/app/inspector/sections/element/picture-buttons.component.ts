import { ChangeDetectionStrategy, Component, inject, input, signal } from "@angular/core";
import { PickImage } from "../../../media/pick-image.service";
import { CanvasBridge, type CropInfo, type CropRect, type SelectionSummary } from "../../../state/canvas-bridge";
import { PLATFORM_BRIDGE } from "../../../state/platform-bridge";
import { CropDialog } from "./crop/crop-dialog.component";

/** What a picture can do beside other elements: be another one, show a part of itself, and fill the page. */
@Component({
  selector: "wenu-picture-buttons",
  imports: [CropDialog],
  template: `
    @if (sel().type === "image") {
      <div class="row">
        @if (canReplace) {
          <button type="button" title="Choose another picture; it takes this one's place and size" [disabled]="replacing()" (click)="replaceImage()">{{ replacing() ? "Replacing…" : "Replace image…" }}</button>
        }
        <button type="button" class="crop" title="Choose the part of the picture to show" (click)="openCrop()">Crop…</button>
      </div>
    }
    <div class="row">
      <button type="button" class="fill" title="Scale to cover the whole page, centred" (click)="bridge.fitImageToPage('fill')">Fill</button>
      <button type="button" class="fit" title="Scale to fit inside the page, centred" (click)="bridge.fitImageToPage('fit')">Fit</button>
    </div>
    @if (crop(); as info) {
      <wenu-crop-dialog [url]="info.url" [fullWidth]="info.fullWidth" [fullHeight]="info.fullHeight" [initial]="info" (apply)="applyCrop($event)" (cancel)="crop.set(null)" />
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PictureButtons {
  readonly sel = input.required<SelectionSummary>();
  protected readonly bridge = inject(CanvasBridge);
  private readonly pick = inject(PickImage);

  protected readonly canReplace = Boolean(inject(PLATFORM_BRIDGE).addImage);
  protected readonly replacing = signal(false);
  protected readonly crop = signal<CropInfo | null>(null);

  protected async replaceImage(): Promise<void> {
    this.replacing.set(true);
    try {
      await this.bridge.replaceImage(this.pick.choose());
    } catch {
      // Another page was opened meanwhile: the picture stays as it was.
    } finally {
      this.replacing.set(false);
    }
  }

  protected openCrop(): void {
    this.crop.set(this.bridge.cropInfo());
  }

  protected applyCrop(part: CropRect): void {
    this.bridge.setCrop(part);
    this.crop.set(null);
  }
}
