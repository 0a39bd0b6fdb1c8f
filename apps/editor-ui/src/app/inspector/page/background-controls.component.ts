import { ChangeDetectionStrategy, Component, inject, signal } from "@angular/core";
import { PickImage } from "../../media/pick-image.service";
import { CanvasBridge } from "../../state/canvas-bridge";
import { PLATFORM_BRIDGE } from "../../state/platform-bridge";
import { ColorField } from "../color-field.component";

/** What lies under everything on the open page. */
@Component({
  selector: "wenu-background-controls",
  imports: [ColorField],
  template: `
    @let background = bridge.background();
    <div class="colour">
      <span class="sub">Colour</span>
      <wenu-color-field class="bg-field" [value]="background.color" (preview)="bridge.setBackgroundColor($event, false)" (pick)="bridge.setBackgroundColor($event)" />
    </div>
    <button type="button" class="clear" title="No colour: transparent where nothing covers the page" [disabled]="!background.color" (click)="bridge.setBackgroundColor(null)">No colour</button>
    @if (background.image; as image) {
      <div class="bg-thumb"><img [src]="image" alt="Background image"></div>
      <div class="row">
        @if (canAddImage) { <button type="button" [disabled]="busy()" (click)="chooseBackground('fill')">Change…</button> }
        <button type="button" class="remove-bg" (click)="bridge.removeBackgroundImage()">Remove</button>
      </div>
    } @else if (canAddImage) {
      <div class="row"><button type="button" class="add-bg" title="An image under everything, covering the page" [disabled]="busy()" (click)="chooseBackground('fill')">{{ busy() ? "…" : "+ Background image" }}</button></div>
      <div class="row"><button type="button" title="An image under everything, shown whole" [disabled]="busy()" (click)="chooseBackground('fit')">+ Image, fitted</button></div>
    }
    @if (failed()) { <p class="note" role="alert">That image could not be loaded.</p> }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BackgroundControls {
  protected readonly bridge = inject(CanvasBridge);
  private readonly pick = inject(PickImage);

  protected readonly canAddImage = Boolean(inject(PLATFORM_BRIDGE).addImage);
  protected readonly busy = signal(false);
  protected readonly failed = signal(false);

  protected async chooseBackground(mode: "fill" | "fit"): Promise<void> {
    this.busy.set(true);
    this.failed.set(false);
    const picture = await this.pick.choose();
    // Rejects when another page was opened meanwhile, which keeps its own background.
    if (picture) this.failed.set(!(await this.bridge.setBackgroundImage(picture.url, mode).catch(() => true)));
    this.busy.set(false);
  }
}
