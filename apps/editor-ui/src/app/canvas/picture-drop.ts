import { Directive, inject, output, signal } from "@angular/core";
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

/** Takes picture files from the desktop and puts them where they were dropped. */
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
    if (!event.dataTransfer?.types.includes("Files")) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = "copy";
    this.over.set(true);
  }

  protected async drop(event: DragEvent): Promise<void> {
    event.preventDefault();
    this.over.set(false);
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
        const text = `Could not add ${file.name}: ${messageOf(error)}`;
        // The board that it was dropped on may be gone by now, or show another page.
        if (this.store.pageKey() === page) this.failed.emit(text);
        else this.status.tell(text);
      }
    }
  }
}
