import type { AssetListRow } from "@wenucraft/bridge";
import { loadFace } from "./load-face";

/** The faces in which stored fonts show their sample; each is loaded once. */
export class FontFaces {
  private readonly loaded = new Set<string>();

  /** The CSS family list. A font that can't be loaded shows in the fallback. */
  family({ hash, url }: Pick<AssetListRow, "hash"> & { url: string | null }): string {
    const name = `asset-${hash.slice(0, 16)}`;
    if (url && !this.loaded.has(name)) {
      this.loaded.add(name);
      loadFace(name, url).catch(() => undefined);
    }
    return `"${name}", sans-serif`;
  }
}
