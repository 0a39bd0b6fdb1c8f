import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { CanvasBridge } from "../../state/canvas-bridge";
import { ColorField } from "../color-field.component";

/** What lies under everything on the open page. */
@Component({
  selector: "wenu-background-controls",
  imports: [ColorField],
  template: `
    @let background = bridge.background();
    <div class="colour">
      <span class="sub">Colour</span>
      <wenu-color-field class="bg-field" [value]="background.color ?? '#ffffff'" (preview)="bridge.setBackgroundColor($event, false)" (pick)="bridge.setBackgroundColor($event)" />
    </div>
    <button type="button" class="clear" title="No colour: transparent where nothing covers the page" [disabled]="!background.color" (click)="bridge.setBackgroundColor(null)">No colour</button>
    @if (background.image; as image) {
      <div class="bg-thumb"><img [src]="image" alt="Background image"></div>
      <div class="row"><button type="button" class="remove-bg" (click)="bridge.removeBackgroundImage()">Remove</button></div>
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BackgroundControls {
  protected readonly bridge = inject(CanvasBridge);
}
