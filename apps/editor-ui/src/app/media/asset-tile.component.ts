import { ChangeDetectionStrategy, Component, inject, input, output } from "@angular/core";
import { Drawn } from "../ui/drawn";
import { type AssetRow, AssetShelf } from "./asset-shelf";

/** A stored file to click onto the page, with its star, its name and the way to its menu. The picture and the badges stand inside. */
@Component({
  selector: "button[wenuAssetTile]",
  imports: [Drawn],
  template: `
    <ng-content />
    <span class="marks">
      @let starred = shelf.starred(row());
      <span class="star" wenuDrawn="star" [class.on]="starred" [title]="starred ? 'Remove from favourites' : 'Add to favourites'" (click)="shelf.star(row(), $event)">★</span>
      <ng-content select=".badge, .kind" />
    </span>
    @if (row().name; as name) { <span class="caption">{{ name }}</span> }
    <ng-content select=".replace" />
    <span class="more" wenuDrawn="more" title="More" (click)="more.emit($event)">⋯</span>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { type: "button", "[attr.data-hash]": "row().hash", "[disabled]": "shelf.adding() === row().hash" },
})
export class AssetTile {
  protected readonly shelf = inject(AssetShelf);
  readonly row = input.required<AssetRow>({ alias: "wenuAssetTile" });
  readonly more = output<MouseEvent>();
}
