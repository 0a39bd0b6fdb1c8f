import { Injectable } from "@angular/core";
import { model } from "@wenucraft/canvas-engine";
import { parseFontStack, readFontName } from "@wenucraft/design-format";
import { loadFace } from "./load-face";

/** A font that the library lists. */
interface LibraryFont {
  family: string;
  name: string;
  url: string;
}

/** The families that the editor may draw, and the names people know them by. */
@Injectable({ providedIn: "root" })
export class FontRegistry {
  private readonly loaded = new Set<string>();
  private readonly names = new Map<string, string>();
  private readonly urls = new Map<string, string>();
  private readonly loading = new Map<string, Promise<boolean>>();

  /** For a family that needs no file, or whose face is already there. */
  markAvailable(...families: string[]): void {
    const registry = (globalThis.fontsLoaded ??= {});
    for (const family of families) {
      registry[family] = true;
      this.loaded.add(family);
    }
  }

  available(): string[] {
    return [...this.loaded];
  }

  isLoaded(family: string): boolean {
    return this.loaded.has(family);
  }

  urlOf(family: string): string | null {
    return this.urls.get(family) ?? null;
  }

  /** The name of a family, or of the first one of a font stack. */
  label(stack: string): string {
    const family = parseFontStack(stack)[0] ?? "";
    return this.names.get(family) ?? family;
  }

  /** Takes names and files from the library's list without loading a face. */
  setLibrary(fonts: LibraryFont[]): void {
    for (const { family, name, url } of fonts) {
      this.names.set(family, name);
      this.urls.set(family, url);
    }
  }

  /** False when the family has no file or the file can't be used; asking again then tries again. */
  ensure(family: string): Promise<boolean> {
    if (this.loaded.has(family)) return Promise.resolve(true);
    const url = this.urls.get(family);
    if (!url) return Promise.resolve(false);
    let load = this.loading.get(family);
    if (!load) {
      load = this.addFace(family, url)
        .then(() => true, () => false)
        .finally(() => this.loading.delete(family));
      this.loading.set(family, load);
    }
    return load;
  }

  /** Loads the open design's fonts, so that its pages draw in them. */
  async register(fontUrls: Record<string, string> = {}): Promise<{ ok: string[]; failed: string[] }> {
    globalThis.fontsLoaded ??= {};
    const ok: string[] = [];
    const failed: string[] = [];
    await Promise.all(Object.entries(fontUrls).map(async ([family, url]) => {
      this.urls.set(family, url);
      try {
        if (!this.loaded.has(family)) await this.addFile(family, url);
        ok.push(family);
      } catch {
        failed.push(family);
      }
    }));
    await document.fonts.ready;
    return { ok, failed };
  }

  private async addFile(family: string, url: string): Promise<void> {
    const response = await fetch(url);
    if (!response.ok) throw new Error(`${url} answered ${response.status}`);
    const bytes = new Uint8Array(await response.arrayBuffer());
    const name = readFontName(bytes);
    if (name) this.names.set(family, name);
    await this.addFace(family, bytes);
  }

  private async addFace(family: string, source: string | Uint8Array<ArrayBuffer>): Promise<void> {
    await loadFace(family, source);
    // Letters may have been measured in a fallback before.
    model.cache.clearFontCache(family);
    this.markAvailable(family);
  }
}
