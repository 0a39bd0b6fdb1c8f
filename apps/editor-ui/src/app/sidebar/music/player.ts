import { effect, inject, Injectable, type OnDestroy, signal } from "@angular/core";
import { PreviewState } from "../../motion/preview.service";

/** Lets a person listen to one track at a time. A player that was stopped or replaced reports nothing. */
@Injectable()
export class TrackPlayer implements OnDestroy {
  private readonly url = signal<string | null>(null);
  readonly playing = this.url.asReadonly();
  private audio: HTMLAudioElement | null = null;

  constructor() {
    const film = inject(PreviewState);
    // It has music of its own.
    effect(() => void (film.open() && this.stop()));
  }

  /** Starts from the beginning; `failed` is called when the file can't be played. */
  play(url: string, failed: () => void): void {
    this.stop();
    const audio = (this.audio = new Audio(url));
    this.url.set(url);
    const end = (isFailure: boolean) => {
      if (this.audio !== audio) return;
      this.stop();
      if (isFailure) failed();
    };
    audio.onended = () => end(false);
    audio.onerror = () => end(true);
    audio.play().catch(() => end(true));
  }

  stop(): void {
    const { audio } = this;
    this.audio = null;
    this.url.set(null);
    if (!audio) return;
    audio.onended = audio.onerror = null;
    audio.pause();
    // Without a source it lets go of the file.
    audio.removeAttribute("src");
    audio.load();
  }

  ngOnDestroy(): void {
    this.stop();
  }
}
