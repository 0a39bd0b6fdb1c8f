import type { AssetRef } from "@wenucraft/design-format";
import { inferExtension } from "./extension";
import { pool } from "./pool";
import { sha256Hex } from "./sha256";

export interface FetchedAsset {
  bytes: Uint8Array;
  contentType?: string | null;
}

/** Rejects with a reason in words for the user. */
export type FetchAsset = (url: string) => Promise<FetchedAsset>;

/** The files of a package that is being built: each content once, whatever number of addresses serve it. */
export class PackagedFiles {
  readonly assets = new Map<AssetRef, Uint8Array>();
  readonly failures: { url: string; error: string }[] = [];
  deduped = 0;
  bytes = 0;
  private readonly refs = new Map<string, AssetRef>();

  constructor(
    private readonly fetchAsset: FetchAsset,
    private readonly concurrency: number,
  ) {}

  /** Downloads a file for each key, given with its address; answers the reference of each that arrived. */
  async download<Key>(sources: ReadonlyMap<Key, string>, folder: string, onProgress?: (done: number, total: number, url: string) => void): Promise<Map<Key, AssetRef>> {
    let done = 0;
    const results = await pool([...sources], this.concurrency, async ([, url]) => {
      const { bytes, contentType } = await this.fetchAsset(url);
      const hash = await sha256Hex(bytes);
      done += 1;
      onProgress?.(done, sources.size, url);
      return { bytes, contentType, hash };
    });

    // In the order of the document, not in that in which downloads ended: it decides which address names a shared file.
    const found = new Map<Key, AssetRef>();
    for (const result of results) {
      const [key, url] = result.item;
      if ("error" in result) {
        this.failures.push({ url, error: (result.error instanceof Error && result.error.message) || "unknown error" });
        continue;
      }
      const { bytes, contentType, hash } = result.value;
      found.set(key, this.add(hash, bytes, `${folder}/${hash}.${inferExtension(url, contentType)}`));
    }
    return found;
  }

  private add(hash: string, bytes: Uint8Array, ref: AssetRef): AssetRef {
    const known = this.refs.get(hash);
    if (known) {
      this.deduped += 1;
      return known;
    }
    this.refs.set(hash, ref);
    this.assets.set(ref, bytes);
    this.bytes += bytes.length;
    return ref;
  }
}
