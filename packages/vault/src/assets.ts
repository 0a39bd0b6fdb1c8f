import { type AssetRef, cutText, type DesignDocument } from "@wenucraft/design-format";
import { sha256Hex } from "@wenucraft/package-io";
import { statSync } from "node:fs";
import { join, sep } from "node:path";
import { type AssetKind, AssetLists, type AssetRow, type AssetSource, type DesignName } from "./asset-lists";
import { digestAtEnd, DigestsIn } from "./digests";
import type { FileChanges } from "./file-changes";
import { namedIn } from "./kept-aside";
import { documentText, unsavedWork } from "./texts";

interface NewFile {
  hash: string;
  ext: string;
  kind: AssetKind;
  bytes: Uint8Array;
  source?: AssetSource;
  name?: string | null;
  /** The package it came in still holds it. */
  hasOriginal?: boolean;
}

/** Every file that designs use, stored once by its content's digest. */
export class Assets extends AssetLists {
  private readonly deleted = new Map<string, AssetRef>();

  /** Where the file with this digest lies, relative to the library folder. */
  assetPath(hash: string, ext: string): string {
    return join("assets", hash.slice(0, 2), `${hash}.${ext}`);
  }

  /** The stored file that a reference, a stored path or a library address names by its digest. */
  resolve(ref: string): string | null {
    const path = this.pathOf(ref);
    return path === null ? null : this.root + sep + path;
  }

  /** The same file's path inside the library folder. */
  pathOf(ref: string): string | null {
    return this.s<string>("SELECT path FROM assets WHERE hash = ?").pluck().get(digestAtEnd(ref)) ?? null;
  }

  packageRefFor(hash: string): AssetRef | null {
    const asset = this.asset(hash);
    return asset ? `assets/${asset.kind === "font" ? "fonts" : "images"}/${asset.hash}.${asset.ext}` : null;
  }

  async addAsset(
    designId: string,
    bytes: Uint8Array,
    { ext, source = "design", name }: { ext: string; source?: AssetSource; name?: string | null },
  ): Promise<{ hash: string; ref: AssetRef; shared: boolean; bytes: number }> {
    const hash = await sha256Hex(bytes);
    const shared = this.transact((files) => {
      const isShared = this.storeFile(files, { hash, ext: cleanExtension(ext, "bin"), kind: "image", bytes, source, name });
      if (source === "upload") {
        this.s("UPDATE assets SET source = 'upload', name = coalesce(nullif(name, ''), nullif(?, '')) WHERE hash = ?").run(name ?? null, hash);
      }
      this.link(designId, hash);
      return isShared;
    });
    return { hash, ref: this.packageRefFor(hash)!, shared, bytes: bytes.length };
  }

  /** Takes a stored file into a design, which then keeps it from being deleted with another one. */
  linkAsset(designId: string, hash: string): AssetRef | null {
    const isKnown = this.s("SELECT 1 FROM designs, assets WHERE designs.id = ? AND assets.hash = ?").get(designId, hash);
    if (!isKnown) return null;
    this.withRoom(() => this.link(designId, hash));
    return this.packageRefFor(hash);
  }

  /**
   * Links every stored file that a text of the design names: its document, or a copy of unsaved work.
   * A picture that was deleted and brought back by undo is in use again.
   */
  linkNamedAssets(designId: string, text: string): void {
    const named = this.takeBackNamed(text);
    this.transact(() => this.linkAll(designId, named));
  }

  /** Deletes a file at once; one that designs use only with `force`, which leaves them without it. */
  removeAsset(hash: string, { force = false }: { force?: boolean } = {}): { removed: boolean; usedBy: DesignName[]; bytesFreed: number } {
    const usedBy = force ? [] : this.designsShowing(hash);
    if (usedBy.length > 0) return { removed: false, usedBy, bytesFreed: 0 };
    return this.transactRemoval((files) => {
      const asset = this.asset(hash);
      if (!asset) return { removed: false, usedBy: [], bytesFreed: 0 };
      this.noteRef(hash);
      for (const table of ["design_assets", "fonts", "assets"]) this.s(`DELETE FROM ${table} WHERE hash = ?`).run(hash);
      files.remove(asset.path);
      return { removed: true, usedBy: [], bytesFreed: asset.bytes };
    });
  }

  /** A file that was deleted and came back with one design is shown again by others, though nothing links them to it. */
  private designsShowing(hash: string): DesignName[] {
    const linked = new Set(this.designsUsing(hash).map(({ id }) => id));
    const designs = this.s<DesignName>("SELECT designs.id, designs.name FROM designs, assets WHERE hash = ? ORDER BY designs.name").all(hash);
    return designs.filter(({ id }) => linked.has(id) || documentText(this.root, id)?.includes(hash));
  }

  /** Names a file for every design that shares it; a blank name takes it away. */
  renameAsset(hash: string, name: string): boolean {
    const cleaned = cutText(name.trim(), 120);
    return this.withRoom(() => this.s("UPDATE assets SET name = ? WHERE hash = ?").run(cleaned || null, hash).changes > 0);
  }

  /** Deletes the files that nothing uses; they are kept aside until the library is closed. */
  reclaimOrphans(): { deleted: number; bytesFreed: number } {
    return this.transactRemoval(() => {
      const orphans = this.listAssets({ orphansOnly: true, limit: 100_000 });
      for (const { hash } of orphans) this.keepAside(hash);
      return { deleted: orphans.length, bytesFreed: orphans.reduce((sum, asset) => sum + asset.bytes, 0) };
    });
  }

  /** Releases links to files that neither the design nor a kept copy of its unsaved work names any more. */
  pruneAssetLinks(): { designs: number; unlinked: number } {
    const designs = this.s<{ id: string }>("SELECT DISTINCT design_id AS id FROM design_assets").all();
    const unsaved = unsavedWork(this.root);
    const unlinked = this.transact(() => {
      let unlinked = 0;
      for (const { id } of designs) {
        const document = documentText(this.root, id);
        if (document === null) continue;
        const named = new DigestsIn(document + (unsaved.get(id) ?? ""));
        // What a damaged document no longer names is needed again once it is put back from a backup.
        if (this.linksBeyond(id, named).length > 0 && isWhole(document)) unlinked += this.unlinkAllBut(id, named);
      }
      return unlinked;
    });
    return { designs: designs.length, unlinked };
  }

  protected asset(hash: string | null): AssetRow | undefined {
    return this.s<AssetRow>("SELECT hash, kind, ext, bytes, path, source, name FROM assets WHERE hash = ?").get(hash);
  }

  /** Stores a file; answers true when it was there already, on disk as in the table. */
  protected storeFile(files: FileChanges, file: NewFile): boolean {
    const { hash, ext, kind, bytes, source = "design", name = null, hasOriginal = false } = file;
    const wasAside = this.aside.takeBack((kept) => kept.hash === hash);
    // A deleted file that is added again is new to the person.
    if (wasAside) this.s("UPDATE assets SET rowid = (SELECT max(rowid) + 1 FROM assets), source = ?, name = ? WHERE hash = ?").run(source, name, hash);
    const known = this.asset(hash);
    if (known && (files.isWriting(known.path) || this.isOnDisk(known))) return !wasAside;
    const path = known?.path ?? this.assetPath(hash, ext);
    files.write(path, bytes, { flush: !hasOriginal });
    if (!known) {
      this.s("INSERT INTO assets (hash, kind, ext, bytes, path, source, name) VALUES (?, ?, ?, ?, ?, ?, ?)").run(hash, kind, ext, bytes.length, path, source, name);
    }
    return false;
  }

  protected isOnDisk(asset: AssetRow): boolean {
    return statSync(join(this.root, asset.path), { throwIfNoEntry: false })?.size === asset.bytes;
  }

  protected link(designId: string, hash: string): void {
    this.aside.takeBack((kept) => kept.hash === hash);
    this.s("INSERT OR IGNORE INTO design_assets (design_id, hash) VALUES (?, ?)").run(designId, hash);
  }

  /** Call it before anything is written: on a full disk, what is still kept aside goes. */
  protected takeBackNamed(text: string): DigestsIn {
    const named = new DigestsIn(text);
    this.withRoom(() => this.aside.takeBack(namedIn(text, named)));
    return named;
  }

  protected linkAll(designId: string, named: DigestsIn): void {
    for (const hash of named.whole) {
      this.s("INSERT OR IGNORE INTO design_assets (design_id, hash) SELECT designs.id, assets.hash FROM designs, assets WHERE designs.id = ? AND assets.hash = ?").run(designId, hash);
    }
  }

  private linksBeyond(designId: string, named: DigestsIn): { hash: string }[] {
    return this.s<{ hash: string }>("SELECT hash FROM design_assets WHERE design_id = ?").all(designId).filter(({ hash }) => !named.has(hash));
  }

  protected unlinkAllBut(designId: string, named: DigestsIn): number {
    const stale = this.linksBeyond(designId, named);
    for (const { hash } of stale) this.s("DELETE FROM design_assets WHERE design_id = ? AND hash = ?").run(designId, hash);
    return stale.length;
  }

  /** The reference of a file that was deleted since the library was opened: an open design may still name it by its address. */
  refOfDeleted(hash: string): AssetRef | null {
    return this.deleted.get(hash) ?? null;
  }

  private noteRef(hash: string): void {
    this.deleted.set(hash, this.packageRefFor(hash)!);
  }

  /** Deletes a file that no design links, with the fonts it holds, as soon as nothing can bring it back. */
  protected keepAside(hash: string): void {
    this.noteRef(hash);
    this.aside.keep(hash);
  }
}

/** An extension that can stand in a file's name and be found again at the end of a reference. */
export function cleanExtension(ext: string, fallback: string): string {
  return ext.toLowerCase().replace(/[^a-z0-9]/g, "") || fallback;
}

/** Whether the design opens. */
function isWhole(json: string): boolean {
  try {
    return Array.isArray((JSON.parse(json) as Partial<DesignDocument> | null)?.pages);
  } catch {
    return false;
  }
}
