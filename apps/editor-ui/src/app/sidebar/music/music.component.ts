import { ChangeDetectionStrategy, Component, inject } from "@angular/core";
import { AssetActions } from "../../media/asset-actions.component";
import { type AssetRow, AssetShelf } from "../../media/asset-shelf";
import { MediaLibrary } from "../../state/media-library";
import { PLATFORM_BRIDGE } from "../../state/platform-bridge";
import { Drawn } from "../../ui/drawn";
import { TrackPlayer } from "./player";

/** The soundtrack of a design that moves, and the library's music to choose it from. */
@Component({
  selector: "wenu-audio-panel",
  imports: [AssetActions, Drawn],
  providers: [AssetShelf, TrackPlayer],
  templateUrl: "./music.component.html",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Music {
  protected readonly shelf = inject(AssetShelf);
  protected readonly media = inject(MediaLibrary);
  protected readonly player = inject(TrackPlayer);

  constructor() {
    this.media.forgetFailure();
    void this.shelf.show(inject(PLATFORM_BRIDGE).listMusic);
  }

  protected name({ name, ext }: AssetRow): string {
    return name || `Track.${ext}`;
  }

  protected preview(track: AssetRow, event: Event): void {
    event.stopPropagation();
    if (this.player.playing() === track.url) this.player.stop();
    else this.player.play(track.url, () => this.shelf.error.set(`Could not play ${this.name(track)}`));
  }

  protected use({ url, name, ext, mime = "" }: AssetRow): void {
    void this.media.useMusic({ url, name, ext, mime });
  }
}
