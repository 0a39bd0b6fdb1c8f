import { Injectable, effect, inject, signal } from "@angular/core";
import type { MediaListRow, PictureListRow, UsedPicture } from "@wenucraft/bridge";
import { EditorPrefs } from "../prefs/editor-prefs";
import { filesAdded } from "../state/added-files";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { messageOf } from "../ui/message-of";

const NOTE_MS = 4000;

export type AssetRow = PictureListRow & Partial<Pick<MediaListRow, "mime">>;

/** What the menu of a stored file tells the panel that it belongs to. */
export interface AssetChange {
  /** Shown for a moment; may be empty. */
  note: string;
  /** The library changed. */
  reload: boolean;
}

/** One panel's view of the stored files: its list, its stars and its messages. */
@Injectable()
export class AssetShelf {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly prefs = inject(EditorPrefs);
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);

  readonly rows = signal<readonly AssetRow[]>([]);
  readonly loading = signal(false);
  /** The file that is being put on the page. */
  readonly adding = signal<string | null>(null);
  readonly error = signal<string | null>(null);
  readonly note = signal("");

  private source?: () => Promise<readonly AssetRow[]>;
  private noteTimer?: ReturnType<typeof setTimeout>;
  private unread = "";

  constructor() {
    const before = filesAdded();
    effect((onNext) => {
      if (filesAdded() === before) return;
      let isLast = true;
      onNext(() => (isLast = false));
      // For all that come together the list is read once.
      void this.bridge.comesToRest().then(() => {
        if (isLast) void this.reload();
      });
    });
  }

  /** Reads the list now, and whenever files have come in or `reload` is called. `unread` stands before the reason when it can't be read. */
  async show(source: (() => Promise<readonly AssetRow[]>) | undefined, unread = "Could not read the library: "): Promise<void> {
    this.source = source;
    this.unread = unread;
    await this.reload();
  }

  async reload(): Promise<void> {
    if (!this.source) return;
    this.loading.set(true);
    try {
      this.rows.set(await this.source());
    } catch (error) {
      this.error.set(this.unread + messageOf(error));
    } finally {
      this.loading.set(false);
    }
  }

  tell(note: string): void {
    this.note.set(note);
    clearTimeout(this.noteTimer);
    this.noteTimer = setTimeout(() => this.note.set(""), NOTE_MS);
  }

  async changed({ note, reload }: AssetChange): Promise<void> {
    this.error.set(null);
    if (reload) await this.reload();
    if (note) this.tell(note);
  }

  /** One list of stars for pictures, clips and tracks: a file is the same wherever it is listed. */
  starred({ hash }: AssetRow): boolean {
    return this.prefs.isFavourite("picture", hash);
  }

  star({ hash }: AssetRow, event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.prefs.toggleFavourite("picture", hash);
  }

  /** Puts a stored file in the middle of the page that is open now, or nowhere. */
  async place(row: AssetRow, name: string): Promise<void> {
    const page = this.store.pageKey();
    this.bridge.leaveText();
    await this.use(row, "Could not add", async (file) => {
      const { url, mime } = await file;
      await this.bridge.addImage(url, name, row.mime ?? mime, null, page);
    });
  }

  /** Links the file to the open design, for something to be done with it. */
  async use({ hash }: AssetRow, failed: string, run: (file: Promise<UsedPicture>) => Promise<void>): Promise<void> {
    const design = this.store.document();
    const { usePicture } = this.platform;
    if (!design || !usePicture) return;
    this.adding.set(hash);
    this.error.set(null);
    try {
      await this.bridge.beforeUndo(run(usePicture(design.id, hash)));
    } catch (error) {
      this.error.set(`${failed}: ${messageOf(error)}`);
    } finally {
      this.adding.set(null);
    }
  }
}
