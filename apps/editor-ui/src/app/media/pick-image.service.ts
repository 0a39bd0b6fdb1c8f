import { Injectable, computed, inject, signal } from "@angular/core";
import type { PictureListRow } from "@wenucraft/bridge";
import type { ChosenPicture } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { messageOf } from "../ui/message-of";

export type PickedImage = ChosenPicture;

/** One time that the chooser was opened: what happens in it is nothing to the next one. */
interface Opening {
  settle(answer: PickedImage | null): void;
}

/** Asks the person for a picture, of the library or from the computer, for whichever panel needs one. */
@Injectable({ providedIn: "root" })
export class PickImage {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly store = inject(DesignStore);
  private readonly opening = signal<Opening | null>(null);

  readonly available = computed(() => Boolean(this.platform.addImage ?? this.platform.listPictures));
  readonly open = computed(() => this.opening() !== null);
  readonly pictures = signal<readonly PictureListRow[]>([]);
  readonly loading = signal(false);
  readonly error = signal<string | null>(null);
  /** A picture is being taken. */
  readonly busy = signal(false);

  /** Null when nothing was chosen. Only one panel can ask: an older question is answered with null. */
  choose(): Promise<PickedImage | null> {
    if (!this.available()) return Promise.resolve(null);
    this.cancel();
    this.error.set(null);
    return new Promise((settle) => {
      this.opening.set({ settle });
      void this.load();
    });
  }

  async load(): Promise<void> {
    const { listPictures } = this.platform;
    if (!listPictures) return;
    this.loading.set(true);
    try {
      this.pictures.set(await listPictures());
    } catch (error) {
      this.error.set(`Could not read the library: ${messageOf(error)}`);
    } finally {
      this.loading.set(false);
    }
  }

  takeFromLibrary({ hash, name, ext }: PictureListRow): Promise<void> {
    const { usePicture } = this.platform;
    return this.take("Could not use that picture", usePicture && (async (design) => {
      const { url, mime } = await usePicture(design, hash);
      return { url, mime, name: name || `picture.${ext}` };
    }));
  }

  takeFromComputer(): Promise<void> {
    return this.take("Could not add that picture", this.platform.addImage);
  }

  cancel(): void {
    this.finish(null);
  }

  private async take(failed: string, fetch: ((design: string) => Promise<PickedImage | null>) | undefined): Promise<void> {
    const design = this.store.document();
    const opening = this.opening();
    if (!design || !fetch) return;
    this.busy.set(true);
    this.error.set(null);
    const answer = await fetch(design.id).then(
      (picture) => ({ picture, error: null }),
      (error: unknown) => ({ picture: null, error: `${failed}: ${messageOf(error)}` }),
    );
    if (this.opening() !== opening) return;
    this.busy.set(false);
    this.error.set(answer.error);
    if (answer.picture) this.finish({ url: answer.picture.url, name: answer.picture.name, mime: answer.picture.mime });
  }

  private finish(answer: PickedImage | null): void {
    const opening = this.opening();
    this.opening.set(null);
    this.busy.set(false);
    opening?.settle(answer);
  }
}
