import { Injectable, computed, inject, signal } from "@angular/core";
import type { ClipboardPicture, MediaListRow } from "@wenucraft/bridge";
import type { DesignMusic } from "@wenucraft/design-format";
import { messageOf } from "../ui/message-of";
import { CanvasBridge, type ClipRow } from "./canvas-bridge";
import { DesignStore } from "./design-store";
import { loadTrack } from "./load-media";
import { PLATFORM_BRIDGE } from "./platform-bridge";

const NOTE_MS = 4000;

/** Clips, the soundtrack and pasting: one implementation, and one set of messages, for every screen that offers them. */
@Injectable({ providedIn: "root" })
export class MediaLibrary {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly store = inject(DesignStore);
  private readonly canvas = inject(CanvasBridge);

  private readonly working = signal(false);
  private readonly failure = signal<string | null>(null);
  private readonly success = signal("");

  readonly busy = this.working.asReadonly();
  readonly error = this.failure.asReadonly();
  /** The last success; it goes after a few seconds. */
  readonly note = this.success.asReadonly();
  readonly canAddClip = Boolean(this.platform.addVideo);
  readonly canAddMusic = Boolean(this.platform.addAudio);

  readonly music = computed(() => this.store.document()?.music ?? null);
  /** Minutes and seconds; empty when the length is unknown. */
  readonly musicLength = computed(() => {
    const seconds = Math.round(this.music()?.total_time ?? 0);
    return seconds ? `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}` : "";
  });

  readonly clips = computed<ClipRow[]>(() => {
    this.canvas.layers();
    return this.canvas.videoClips();
  });

  async addClip(): Promise<void> {
    const { addVideo } = this.platform;
    const design = this.store.document();
    if (!design || !addVideo) return;
    const page = this.store.pageKey();
    await this.work("Could not add the clip", async () => {
      const clip = await addVideo(design.id);
      if (!clip) return;
      this.canvas.leaveText();
      await this.canvas.addImage(clip.url, clip.name, clip.mime, null, page);
      this.tell(`Added ${clip.name}`);
    });
  }

  /** Asks for an audio file and makes it the soundtrack. */
  async chooseMusic(): Promise<void> {
    const { addAudio } = this.platform;
    const design = this.store.document();
    if (!design || !addAudio) return;
    await this.work("Could not add music", async () => {
      const track = await addAudio(design.id);
      if (track) await this.setMusic(design.id, { url: track.url, name: track.name, mime_type: track.mime });
    });
  }

  /** Makes a track of the library the soundtrack. */
  async useMusic(track: Pick<MediaListRow, "url" | "name" | "mime" | "ext">): Promise<void> {
    const design = this.store.document();
    if (!design) return;
    const name = track.name || `Track.${track.ext}`;
    await this.attempt("Could not use that track", () =>
      this.setMusic(design.id, { url: track.url, name, mime_type: track.mime || "audio/mpeg" }));
  }

  removeMusic(): void {
    this.store.setMusic(null);
    this.tell("Soundtrack removed");
  }

  select(clip: ClipRow): void {
    if (clip.id) this.canvas.selectLayer(clip.id);
    else this.canvas.selectAt(clip.index);
  }

  /**
   * A picture on the system's clipboard wins: whoever has just copied a screenshot means the screenshot.
   * True when there was one, of which `error` or `note` tells.
   */
  paste(): Promise<boolean> {
    return this.canvas.beforeUndo(this.pasteNewest());
  }

  private async pasteNewest(): Promise<boolean> {
    const design = this.store.document();
    const page = this.store.pageKey();
    const picture = design && this.platform.addAssetBytes ? await this.clipboardPicture() : null;
    if (picture) await this.placePicture(picture, design!.id, page);
    else await this.canvas.paste();
    return picture !== null;
  }

  private async clipboardPicture(): Promise<ClipboardPicture | null> {
    const picture = await this.platform.clipboardImage?.().catch(() => null);
    return picture?.bytes.length ? picture : null;
  }

  private async placePicture(picture: ClipboardPicture, design: string, page: number | null): Promise<void> {
    await this.work("Could not paste that picture", async () => {
      const name = `Pasted picture.${picture.ext}`;
      const stored = await this.platform.addAssetBytes!(design, picture.bytes, picture.ext, name);
      await this.canvas.addImage(stored.url, name, "image/png", null, page);
      this.tell(`Pasted a ${picture.width} × ${picture.height} picture`);
    });
  }

  /** A panel that is opened tells of what goes wrong from then on. */
  forgetFailure(): void {
    this.failure.set(null);
  }

  private async setMusic(design: string, music: DesignMusic): Promise<void> {
    const length = Math.round((await audioLength(music)) * 10) / 10;
    if (this.store.document()?.id !== design) throw new Error("the design it was meant for is no longer open");
    this.store.setMusic(length ? { ...music, total_time: length } : music);
    this.tell(`Soundtrack: ${music.name}`);
  }

  private async work(failed: string, run: () => Promise<void>): Promise<void> {
    this.working.set(true);
    await this.attempt(failed, run);
    this.working.set(false);
  }

  /** Nothing is thrown: a failure becomes the message that the screens show. */
  private async attempt(failed: string, run: () => Promise<void>): Promise<void> {
    this.failure.set(null);
    this.success.set("");
    try {
      await run();
    } catch (error) {
      this.failure.set(`${failed}: ${messageOf(error)}`);
    }
  }

  private tell(note: string): void {
    this.success.set(note);
    setTimeout(() => this.success.update((current) => (current === note ? "" : current)), NOTE_MS);
  }
}

/** Seconds; 0 when the file doesn't tell or can't be read. */
async function audioLength({ url, name = url }: DesignMusic): Promise<number> {
  const { duration } = await loadTrack(url, name).catch(() => ({ duration: 0 }));
  return Number.isFinite(duration) ? duration : 0;
}
