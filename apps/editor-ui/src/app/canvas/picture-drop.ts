import { Directive, inject, output, signal } from "@angular/core";
import { PICTURE_DRAG_TYPE, type PictureDragData, readPictureDrag } from "../media/picture-drag";
import { StatusLine } from "../session/status-line";
import { CanvasBridge, type PagePoint } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { finishEntry } from "../ui/finish-entry";
import { firstFew } from "../ui/first-few";
import { messageOf } from "../ui/message-of";
import { dropPlace } from "./drop-place";

const DROPPABLE: Readonly<Record<string, string>> = {
  svg: "image/svg+xml",
  png: "image/png",
  jpg: "image/jpeg",
  jpeg: "image/jpeg",
  webp: "image/webp",
  gif: "image/gif",
};
/** Photos that the browser can't show; it names the type of some only. */
const UNREADABLE = /^(heic|heif|tiff?)$/;

const extensionOf = ({ name }: File) => name.slice(name.lastIndexOf(".") + 1).toLowerCase();
const isPicture = (file: File) => Boolean(DROPPABLE[extensionOf(file)]) || file.type.startsWith("image/") || UNREADABLE.test(extensionOf(file));

/** Takes pictures, of the library or from the desktop, and puts them where they were dropped. */
@Directive({
  selector: "[wenuPictureDrop]",
  host: {
    "[class.dropping]": "over()",
    // Asked first wherever the pointer comes in: who lets go at once is never asked again.
    "(dragenter)": "drag($event)",
    "(dragover)": "drag($event)",
    "(dragleave)": "over.set(false)",
    "(drop)": "drop($event)",
  },
})
export class PictureDrop {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly status = inject(StatusLine);

  /** Null as the next drop begins. */
  readonly failed = output<string | null>();
  protected readonly over = signal(false);

  protected drag(event: DragEvent): void {
    if (!event.dataTransfer?.types.some((type) => type === "Files" || type === PICTURE_DRAG_TYPE)) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = "copy";
    if (!this.over() && Array.from(event.dataTransfer.items).some(({ type }) => type === DROPPABLE["svg"])) void this.platform.expectDrawings?.();
    this.over.set(true);
  }

  protected drop(event: DragEvent): void {
    event.preventDefault();
    this.over.set(false);
    this.failed.emit(null);
    const stored = readPictureDrag(event.dataTransfer);
    // Words are dragged within a text, too.
    if (stored || event.dataTransfer?.files.length) {
      // No press ends it where the file comes from another window.
      finishEntry(document);
      this.bridge.leaveText();
    }
    void this.bridge.beforeUndo(stored ? this.dropStored(stored, event) : this.dropFiles(event));
  }

  private async dropFiles(event: DragEvent): Promise<void> {
    const { addAssetBytes } = this.platform;
    const id = this.store.document()?.id;
    if (!id || !addAssetBytes) return;

    const page = this.store.pageKey();
    const place = this.placesAt(event);
    let added = 0;
    let last: string | null = null;
    const failures: string[] = [];
    const fail = (text: string) => {
      failures.push(text);
      this.tell(firstFew(failures, " · "), page);
    };
    const files = Array.from(event.dataTransfer?.files ?? []);
    const others = files.filter((file) => !isPicture(file)).map(({ name }) => name);
    if (others.length > 0) fail(`Only pictures can be dropped here, not ${firstFew(others)}`);
    for (const file of files.filter(isPicture)) {
      const extension = extensionOf(file);
      const mime = DROPPABLE[extension];
      try {
        if (!mime) throw new Error(`could not load ${file.name}`);
        const stored = await addAssetBytes(id, new Uint8Array(await file.arrayBuffer()), extension, file.name);
        last = await this.bridge.addImage(stored.url, file.name, mime, place(added), page, last);
        added += 1;
      } catch (error) {
        fail(`Could not add ${file.name}: ${messageOf(error)}`);
      }
    }
  }

  /** A picture of the library, dragged here from its panel. */
  private async dropStored({ hash, element }: PictureDragData, event: DragEvent): Promise<void> {
    const { usePicture } = this.platform;
    const id = this.store.document()?.id;
    if (!id || !usePicture) return;
    const page = this.store.pageKey();
    const place = this.placesAt(event);
    try {
      const { url, mime } = await usePicture(id, hash);
      await this.bridge.addImage(url, element, mime, place(0), page);
    } catch (error) {
      this.tell(`Could not add the picture: ${messageOf(error)}`, page);
    }
  }

  /** Where the first picture of a drop goes, and each next one. */
  private placesAt({ clientX, clientY }: DragEvent): (n: number) => PagePoint | null {
    const at = this.bridge.pagePoint(clientX, clientY);
    const design = this.store.document();
    return (n) => at && design && dropPlace(at, design, n);
  }

  private tell(text: string, page: number | null): void {
    // The board that it was dropped on may be gone by now, or show another page.
    if (this.store.pageKey() === page) this.failed.emit(text);
    else this.status.tell(text, true);
  }
}
