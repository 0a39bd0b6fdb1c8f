import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { AssetActions } from "../../media/asset-actions.component";
import { type AssetRow, AssetShelf } from "../../media/asset-shelf";
import { AssetTile } from "../../media/asset-tile.component";
import { inSteps } from "../../media/in-steps";
import { MoreInSight } from "../../media/more-in-sight.component";
import { DesignStore } from "../../state/design-store";
import { MediaLibrary } from "../../state/media-library";
import { PLATFORM_BRIDGE } from "../../state/platform-bridge";
import { Drawn } from "../../ui/drawn";

/** The library's clips and GIFs, and those on the open page. */
@Component({
  selector: "wenu-video-panel",
  imports: [AssetActions, AssetTile, Drawn, MoreInSight],
  providers: [AssetShelf],
  templateUrl: "./clips.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Clips {
  protected readonly shelf = inject(AssetShelf);
  protected readonly media = inject(MediaLibrary);
  /** Each clip's still frame holds a player. */
  protected readonly tiles = inSteps(this.shelf.rows, 24);
  protected readonly moving = inject(DesignStore).isVideo;

  constructor() {
    this.media.forgetFailure();
    void this.shelf.show(inject(PLATFORM_BRIDGE).listClips);
  }

  protected label({ name, ext }: AssetRow): string {
    return name || `${ext.toUpperCase()} clip`;
  }
}
