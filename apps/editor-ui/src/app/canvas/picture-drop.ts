import { Directive, inject, output, signal } from "@angular/core";
import { PICTURE_DRAG_TYPE, type PictureDragData, readPictureDrag } from "../media/picture-drag";
import { StatusLine } from "../session/status-line";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { messageOf } from "../ui/message-of";

const DROPPABLE: Readonly<Record<string, string>> = {
  svg: "image/svg+xml",
  png: "image/png",
  jpg: "image/jpeg",
  jpeg: "image/jpeg",
  webp: "image/webp",
  gif: "image/gif",
};
/** So that several pictures dropped at once don't hide each other. */
const NEXT_PICTURE = 24;

/** Takes pictures, of the library or from the desktop, and puts them where they were dropped. */
@Directive({
  selector: "[wenuPictureDrop]",
  host: {
    "[class.dropping]": "over()",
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

  readonly failed = output<string>();
  protected readonly over = signal(false);

  protected drag(event: DragEvent): void {
    if (!event.dataTransfer?.types.some((type) => type === "Files" || type === PICTURE_DRAG_TYPE)) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = "copy";
    this.over.set(true);
  }

  protected async drop(event: DragEvent): Promise<void> {
    event.preventDefault();
    this.over.set(false);
    const stored = readPictureDrag(event.dataTransfer);
    if (stored) return this.dropStored(stored, event);
    const { addAssetBytes } = this.platform;
    const id = this.store.document()?.id;
    if (!id || !addAssetBytes) return;

    const page = this.store.pageKey();
    let place = this.bridge.pagePoint(event.clientX, event.clientY);
    for (const file of Array.from(event.dataTransfer?.files ?? [])) {
      const extension = file.name.slice(file.name.lastIndexOf(".") + 1).toLowerCase();
      const mime = DROPPABLE[extension];
      if (!mime) continue;
      try {
        const stored = await addAssetBytes(id, new Uint8Array(await file.arrayBuffer()), extension, file.name);
        await this.bridge.addImage(stored.url, file.name, mime, place, page);
        place = place && { x: place.x + NEXT_PICTURE, y: place.y + NEXT_PICTURE };
      } catch (error) {
        this.tell(file.name, error, page);
      }
    }
  }

  /** A picture of the library, dragged here from its panel. */
  private async dropStored({ hash, element }: PictureDragData, event: DragEvent): Promise<void> {
    const { usePicture } = this.platform;
    const id = this.store.document()?.id;
    if (!id || !usePicture) return;
    const page = this.store.pageKey();
    const place = this.bridge.pagePoint(event.clientX, event.clientY);
    try {
      const { url, mime } = await usePicture(id, hash);
      await this.bridge.addImage(url, element, mime, place, page);
    } catch (error) {
      this.tell("the picture", error, page);
    }
  }

  private tell(name: string, error: unknown, page: number | null): void {
    const text = `Could not add ${name}: ${messageOf(error)}`;
    // The board that it was dropped on may be gone by now, or show another page.
    if (this.store.pageKey() === page) this.failed.emit(text);
    else this.status.tell(text, true);
  }
}
