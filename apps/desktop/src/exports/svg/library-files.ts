import { existsSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { join, sep } from "node:path";
import { contentTypeOf } from "../../files/content-types";
import { isTurnedPhoto } from "./turned-photo";

const LIBRARY = "wenu://vault/";

/** The stored files that an export writes into its own, each read once. */
export class LibraryFiles {
  private readonly read = new Map<string, Promise<string | null>>();

  constructor(private readonly vaultRoot: string) {}

  /**
   * A file as an address that holds all of it; null for what is lost, and for what is no stored picture or font.
   * `turn` draws a photo upright that only a note in its file turns: many programs don't read that.
   */
  dataUrl(address: string, turn?: (address: string) => Promise<string>): Promise<string | null> {
    const known = this.read.get(address) ?? this.load(address, turn);
    this.read.set(address, known);
    return known;
  }

  holds(address: string): boolean {
    const path = this.pathOf(address);
    return path !== null && existsSync(path);
  }

  private async load(address: string, turn?: (address: string) => Promise<string>): Promise<string | null> {
    const path = this.pathOf(address);
    const bytes = path && (await readFile(path).catch(() => null));
    if (bytes && turn && isTurnedPhoto(bytes)) return turn(address);
    return bytes ? `data:${contentTypeOf(path)};base64,${bytes.toString("base64")}` : null;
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
