/*
 * Renders the open design into a canvas and plays it, with its music if it has any. Loading starts
 * after the first render and moves the state from loading to ready or error; playing then goes to
 * done, from where it can start again. The media, the music and the stop function are kept between
 * these steps, so that destroying the component can end whatever has been started by then.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, type ElementRef, afterNextRender, computed, inject, signal, viewChild } from "@angular/core";
import { CanvasMedia, play, type TimelineData } from "@wenucraft/canvas-engine/motion";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { messageOf } from "../ui/message-of";
import { Sheet } from "../ui/sheet.component";
import { PreviewState } from "./preview.service";

/** Plays the open design, as it is on the board, on a canvas of its own. */
@Component({
  selector: "wenu-preview",
  imports: [Sheet],
  template: `
    <wenu-sheet label="Preview" (closed)="close()">
      <div class="film"><canvas #film></canvas></div>
      <div class="controls">
        <button type="button" class="play primary" [disabled]="!canPlay()" (click)="play()">{{ state() === "done" ? "↺ Replay" : "▶ Play" }}</button>
        <span class="status" role="status">{{ label() }}</span>
        <button type="button" class="close" (click)="close()">Close</button>
      </div>
    </wenu-sheet>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Preview {
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly preview = inject(PreviewState);
  private readonly film = viewChild.required<ElementRef<HTMLCanvasElement>>("film");

  protected readonly state = signal<"loading" | "ready" | "playing" | "done" | "error">("loading");
  protected readonly label = signal("Loading…");
  protected readonly canPlay = computed(() => ["ready", "done"].includes(this.state()));

  private media: CanvasMedia | null = null;
  private music: HTMLAudioElement | null = null;
  /**
   * Does nothing until the first play, so end() can call it even when nothing was played.
   */
  private stop = () => {};
  private isGone = false;

  constructor() {
    // The canvas is a required view child and can't be read in the constructor, before the view
    // exists.
    afterNextRender(() => void this.load());
    inject(DestroyRef).onDestroy(() => this.end());
  }

  protected play(): void {
    const { media, music } = this;
    if (!media) return;
    // A replay must rewind the music, which otherwise goes on from where the last run left it.
    if (music) music.currentTime = this.musicStart();
    this.tell("playing", "Playing…");
    this.stop = play(media, music, () => this.tell("done", `${media.seconds} s`));
  }

  protected close(): void {
    this.preview.open.set(false);
  }

  private async load(): Promise<void> {
    try {
      const data = this.design();
      const { canvas_width: width, canvas_height: height, pages } = data;
      // Fits the film into 80% of the window's width and 75% of its height, and never enlarges it.
      // A 1080 × 1920 design in a 1600 × 1000 window gets min(1.19, 0.39, 1), so about 422 × 750.
      const zoom = Math.min((0.8 * innerWidth) / width, (0.75 * innerHeight) / height, 1);
      const media = await CanvasMedia.open(this.film().nativeElement, data, { size: { width: Math.round(width * zoom), height: Math.round(height * zoom) }, sharp: true });
      // If the component went away during the wait, end() has already run and found no media, so
      // what was opened late must be closed here.
      if (this.isGone) return void media.close();
      this.media = media;
      media.drawCover();
      const url = this.store.document()?.music?.url;
      if (url) {
        this.music = new Audio(url);
        this.music.currentTime = this.musicStart();
      }
      const moves = pages.some(({ effect }) => effect);
      const length = `${media.seconds} s · ${pages.length} page${pages.length === 1 ? "" : "s"}${this.music ? " · with music" : ""}`;
      this.tell("ready", moves ? length : "No page has an effect, so nothing will move.");
    } catch (error) {
      this.tell("error", `Cannot preview: ${messageOf(error)}`);
    }
  }

  /** What isn't saved yet shows as well. */
  private design(): TimelineData {
    const design = this.store.document();
    if (!design) throw new Error("no design open");
    const open = this.bridge.serialisePage();
    // The board's fields win over the stored page's. Since with() returns a new array, the stored
    // list of pages stays as it was.
    const pages = open ? design.pages.with(this.store.pageIndex(), { ...this.store.page()!, ...open }) : design.pages;
    return { pages, canvas_width: design.width, canvas_height: design.height };
  }

  private musicStart(): number {
    // A missing or unreadable start time becomes NaN or 0, and both end as 0.
    return Number(this.store.document()?.music?.start_time) || 0;
  }

  private tell(state: ReturnType<typeof this.state>, label: string): void {
    this.state.set(state);
    this.label.set(label);
  }

  private end(): void {
    this.isGone = true;
    this.stop();
    this.music?.pause();
    void this.media?.close();
  }
}
