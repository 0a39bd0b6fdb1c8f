import { existsSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { join, sep } from "node:path";
import { contentTypeOf } from "../../files/content-types";
import { bytesOfDataUrl, type RenderWindow } from "../render-window";
import { withoutNotes } from "./photo-notes";

const LIBRARY = "wenu://vault/";
const REDRAW = { ms: 60_000, label: "redraw a picture" };

export interface StoredFile {
  type: string;
  bytes: Buffer;
}

export interface StoredPicture extends StoredFile {
  /** As its notes told before they were taken out. */
  turn: number;
}

/** The stored files that an export writes into its own. */
export class LibraryFiles {
  constructor(private readonly vaultRoot: string) {}

  /** Null for what is lost, and for what is no stored picture or font. */
  async read(address: string): Promise<StoredFile | null> {
    const path = this.pathOf(address);
    const bytes = path && (await readFile(path).catch(() => null));
    return bytes ? { type: contentTypeOf(path), bytes } : null;
  }

  /**
   * A picture without its notes. What few programs read, WebP above all, is drawn anew. `forDrawingPrograms`, so is a photo that has
   * colours of its own, and a drawing says that it is large; for PDF viewers, gradients in it are written in another way.
   */
  async readPicture(address: string, render: RenderWindow, forDrawingPrograms = false): Promise<StoredPicture | null> {
    const file = await this.read(address);
    if (!file) return null;
    const photo = withoutNotes(file.bytes);
    if (!photo && file.type === "image/svg+xml") {
      const changed = await render.call(forDrawingPrograms ? "largeDrawing" : "fadedGradients", [address], REDRAW);
      return { ...file, bytes: changed === null ? file.bytes : Buffer.from(changed), turn: 1 };
    }
    const isRead = photo ? photo.isCommon && !(forDrawingPrograms && photo.hasOwnColours()) : file.type === "image/gif";
    if (isRead) return { turn: 1, ...file, ...photo };
    const isLossy = photo?.type !== "image/png" && !file.bytes.includes("VP8L");
    const url = await render.call("redrawn", [address, isLossy], REDRAW);
    return { type: url.slice("data:".length, url.indexOf(";")), bytes: bytesOfDataUrl(url), turn: 1 };
  }

  holds(address: string): boolean {
    const path = this.pathOf(address);
    return path !== null && existsSync(path);
  }

  /** The library's own files, its database and its designs, lie beside this folder: a design may name them, and never gets them. */
  private pathOf(address: string): string | null {
    if (!address.startsWith(LIBRARY)) return null;
    try {
      const path = join(this.vaultRoot, decodeURIComponent(address.slice(LIBRARY.length).replace(/[?#].*$/s, "")));
      return path.startsWith(join(this.vaultRoot, "assets", sep)) ? path : null;
    } catch {
      return null;
    }
  }
}
