import { ChangeDetectionStrategy, Component, inject, signal } from "@angular/core";
import { MediaLibrary } from "../../state/media-library";

/** The music of a design that moves. */
@Component({
  selector: "wenu-soundtrack-controls",
  template: `
    @if (media.music(); as music) {
      <p><em>{{ music.name || "Soundtrack" }}</em></p>
      <div class="row">
        <button type="button" [disabled]="busy()" (click)="choose()">Change</button>
        <button type="button" class="remove-music" (click)="media.removeMusic()">Remove</button>
      </div>
    } @else {
      <div class="row"><button type="button" class="add-music" [disabled]="busy() || !media.canAddMusic" (click)="choose()">{{ busy() ? "…" : "+ Add music" }}</button></div>
    }
    @if (error(); as told) { <p class="note">{{ told }}</p> }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SoundtrackControls {
  protected readonly media = inject(MediaLibrary);
  protected readonly busy = signal(false);
  /** Of the choice made here: other panels work on the soundtrack too. */
  protected readonly error = signal<string | null>(null);

  protected async choose(): Promise<void> {
    this.busy.set(true);
    await this.media.chooseMusic();
    this.error.set(this.media.error());
    this.busy.set(false);
  }
}
