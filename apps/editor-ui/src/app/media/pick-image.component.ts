import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { Sheet } from "../ui/sheet.component";
import { inSteps } from "./in-steps";
import { MoreInSight } from "./more-in-sight.component";
import { PictureInSight } from "./picture-in-sight.directive";
import { PickImage } from "./pick-image.service";

/** The sheet in which a person chooses a picture, whichever panel asked for it. */
@Component({
  selector: "wenu-pick-image",
  imports: [MoreInSight, PictureInSight, Sheet],
  template: `
    @if (pick.open()) {
      <wenu-sheet label="Choose a picture" [escapes]="true" (closed)="pick.cancel()">
        <h2>Choose a picture</h2>
        @if (pick.loading()) {
          <p class="note reading">Reading the library…</p>
        } @else if (pick.pictures().length) {
          <div class="pictures">
            <div class="tiles">
              @for (row of tiles.shown(); track row.hash) {
                <button type="button" class="picture" [attr.data-hash]="row.hash" [title]="row.name || 'Picture'" [disabled]="pick.busy()" (click)="pick.takeFromLibrary(row)">
                  <img [wenuInSight]="row.url" [alt]="row.name || 'Picture'" draggable="false">
                  @if (row.name; as name) { <span class="caption">{{ name }}</span> }
                </button>
              }
            </div>
            @if (tiles.isCut()) { <wenu-more-in-sight (more)="tiles.more()" /> }
          </div>
        } @else {
          <p class="note">Nothing in the library yet. Add one from your computer.</p>
        }
        @if (pick.error(); as error) { <p class="note error" role="alert">{{ error }}</p> }
        <div class="actions">
          <button type="button" (click)="pick.cancel()">Cancel</button>
          <button type="button" class="primary go from-computer" [disabled]="pick.busy()" (click)="pick.takeFromComputer()">Add from your computer…</button>
        </div>
      </wenu-sheet>
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PickImageDialog {
  protected readonly pick = inject(PickImage);
  protected readonly tiles = inSteps(this.pick.pictures, 60, this.pick.open);
}
