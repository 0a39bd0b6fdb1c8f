import { Injectable, computed, inject, signal } from "@angular/core";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { MediaLibrary } from "../state/media-library";
import { PLATFORM_BRIDGE } from "../state/platform-bridge";
import { StatusLine } from "./status-line";

/** Puts new elements on the page, and tells how it went. A file that is chosen late goes to the page it was meant for, or nowhere. */
@Injectable({ providedIn: "root" })
export class AddCommands {
  private readonly platform = inject(PLATFORM_BRIDGE);
  private readonly store = inject(DesignStore);
  private readonly bridge = inject(CanvasBridge);
  private readonly media = inject(MediaLibrary);
  private readonly status = inject(StatusLine);

  readonly addingImage = signal(false);
  readonly canAddImage = computed(() => Boolean(this.platform.addImage && this.store.document()));

  async addText(): Promise<void> {
    await this.status.attempt("Could not add text", () => this.bridge.addText());
  }

  async addShape(kind: "rect" | "ellipse" | "line"): Promise<void> {
    await this.status.attempt("Could not add the shape", () => this.bridge.addShape(kind));
  }

  async addSvgShape(): Promise<void> {
    const { addShape } = this.platform;
    const id = this.store.document()?.id;
    if (!addShape || !id) return;
    await this.status.attempt("Could not add the shape", async () => {
      const page = this.store.pageKey();
      const shape = await addShape(id);
      const note = shape && (await this.bridge.addSvgShape(shape.url, shape.name, page));
      this.status.tell(note ?? (shape ? `Added shape ${shape.name}` : ""));
    });
  }

  async addQrCode(svg: string, text: string): Promise<void> {
    const { addAssetBytes } = this.platform;
    const id = this.store.document()?.id;
    if (!addAssetBytes || !id) return;
    await this.bridge.beforeUndo(this.status.attempt("Could not add the QR code", async () => {
      const page = this.store.pageKey();
      const { url } = await addAssetBytes(id, new TextEncoder().encode(svg), "svg");
      await this.bridge.addSvgShape(url, `QR ${text.slice(0, 40)}`, page);
      this.status.tell("Added a QR code — test it with a phone before printing");
    }));
  }

  async addImage(): Promise<void> {
    const { addImage } = this.platform;
    const id = this.store.document()?.id;
    if (!addImage || !id) return;
    await this.whileAdding(() => this.status.attempt("Could not add image", async () => {
      const page = this.store.pageKey();
      const image = await addImage(id);
      if (image) {
        this.bridge.leaveText();
        await this.bridge.addImage(image.url, image.name, image.mime, null, page);
      }
      this.status.tell(image ? `Added ${image.name}${image.shared ? " (already in your library — stored once)" : ""}` : "");
    }));
  }

  async addVideo(): Promise<void> {
    if (!this.store.document()) return;
    await this.whileAdding(() => this.media.addClip());
    this.tellOfMedia();
  }

  async paste(): Promise<void> {
    if (await this.media.paste()) this.tellOfMedia();
  }

  private tellOfMedia(): void {
    const error = this.media.error();
    this.status.tell(error ?? this.media.note(), error !== null);
  }

  private async whileAdding(run: () => Promise<void>): Promise<void> {
    this.addingImage.set(true);
    try {
      await run();
    } finally {
      this.addingImage.set(false);
    }
  }
}
