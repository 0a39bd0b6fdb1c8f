import { collectAssetRefs, type AssetRef, type DesignDocument } from "@wenucraft/design-format";
import { readPackage, sha256HexSync, type DesignTerms, type PackageContents } from "@wenucraft/package-io";
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { AssetRow, DesignName } from "./asset-lists";
import type { Alongside } from "./designs";
import { digestAtEnd, DigestsIn, HASH_RE } from "./digests";
import type { FileChanges } from "./file-changes";
import { isFolderName } from "./foreign-paths";
import { OwnWork } from "./own-work";
import { unsavedWork } from "./texts";

export interface ImportedPackage {
  id: string;
  name: string | undefined;
  assetsAdded: number;
  assetsShared: number;
  bytesWritten: number;
  bytesSaved: number;
  replaced: boolean;
  /** The design that was replaced, where a person had worked on it: it stays as a copy. */
  kept?: DesignName;
}

interface PackagedFile {
  entry: string;
  hash: string;
  ext: string;
}

/** Bytes: the name of a design's kept work is longer than its id, and file systems stop at 255. */
const LONGEST_ID = 200;
const LONGEST_EXTENSION = 16;

/** Takes packages in as designs, and makes packages of designs. */
export class Packages extends OwnWork {
  /**
   * Stores a package as a design; with `id`, in place of the design that has it. What a person made of that one stays beside it.
   * The files named in `lost` count as missing.
   */
  importPackage(bytes: Uint8Array, options: { id?: string; lost?: readonly string[]; alongside?: Alongside } = {}): ImportedPackage {
    const pkg = readPackage(bytes);
    const id: unknown = options.id ?? pkg.manifest.id;
    if (!isFolderName(id) || Buffer.byteLength(id) > LONGEST_ID) throw new Error(`This package cannot be imported: its id "${String(id)}" cannot be used.`);
    const { width, height, pages } = pkg.document;
    if (pages.length === 0) throw new Error("This package is damaged: its design has no pages.");
    if (!(width > 0 && height > 0)) throw new Error("This package is damaged: its design has no size.");
    const lost = new Set(options.lost?.map(digestAtEnd));
    const packaged = digestFiles(pkg).filter(({ hash }) => !lost.has(hash));

    const replaced = this.hasDesign(id);
    const tags = this.tagsOf(id);
    // A friend's answer comes without the fonts that may not be passed on: this library may have them.
    pkg.document = this.withFonts(pkg.document);
    const text = without(lost, JSON.stringify(pkg.document));
    const unsaved = (replaced && unsavedWork(this.root).get(id)) || "";
    const own = replaced ? this.ownWork(id, { text, modifiedAt: pkg.manifest.modifiedAt }, unsaved !== "") : null;
    // In use as well: stored files that the package names without bringing them, and those of the design's unsaved work.
    const named = this.takeBackNamed(text + unsaved);
    const report = this.transact((files) => {
      const now = new Date().toISOString();
      const before = new Date(Date.parse(now) - 1).toISOString();
      // The package is listed before it.
      const kept = own && !own.isPackaged ? this.keepBeside(files, own.design, before) : undefined;
      const counts = { assetsAdded: 0, assetsShared: 0, bytesWritten: 0, bytesSaved: 0 };
      if (replaced) this.removeRows(id);
      let assetBytes = 0;
      for (const file of packaged) {
        const { isShared, bytes } = this.takeIn(files, file, pkg.assets);
        counts[isShared ? "assetsShared" : "assetsAdded"] += 1;
        counts[isShared ? "bytesSaved" : "bytesWritten"] += bytes;
        assetBytes += bytes;
      }
      this.writeDesign(files, id, text, pkg.manifest);
      if (pkg.license) files.write(join("designs", id, "license.json"), JSON.stringify(pkg.license, null, 2));
      // Changed before it came, whatever other clocks say: what is changed later is a person's own work, and stays that in a backup.
      const manifest = { ...pkg.manifest, modifiedAt: own?.isPackaged ? now : [pkg.manifest.modifiedAt, before].sort()[0]! };
      this.insertDesign({ id, manifest, document: pkg.document, text, now, terms: pkg.license, assetBytes });
      for (const { hash } of packaged) this.link(id, hash);
      this.linkAll(id, named);
      this.insertTags(id, tags);
      this.reindex(id, pkg.document, tags);
      this.recordPackagedFonts(pkg);
      if (replaced) options.alongside?.(files, { from: id, to: kept?.id ?? id, modifiedAt: (kept ? own!.design : pkg).manifest.modifiedAt });
      return { ...counts, kept };
    });
    this.noteFontMap(id, pkg.document);
    if (report.kept) this.noteFontMap(report.kept.id, own!.design.document);
    return { id, name: pkg.manifest.name, ...report, replaced };
  }

  /** The design as a package, with every file that it names. Links may tell of others: a photo was dropped and never saved, or one that was lost came back. */
  readPackageFor(id: string): PackageContents | null {
    const design = this.get(id);
    if (!design) return null;
    const named = new DigestsIn(JSON.stringify(design.document));
    const rows = this.s<AssetRow>("SELECT * FROM assets ORDER BY rowid").all().filter(({ hash }) => named.has(hash));
    const refs = new Map(rows.map(({ hash }) => [hash, this.packageRefFor(hash)!]));
    return {
      // A save gives the document a name, and leaves the manifest's.
      manifest: { ...design.manifest, name: design.row.name },
      document: withRefs(design.document, refs),
      ...(existsSync(join(this.root, "designs", id, "license.json")) && { license: this.readJson<DesignTerms>(id, "license.json") }),
      assets: new Map(rows.map(({ hash, path }) => [refs.get(hash)!, readFileSync(join(this.root, path))])),
      thumbnails: new Map(),
    };
  }

  /** A file that is written must be what its name says; one that is stored already isn't even unpacked. */
  private takeIn(files: FileChanges, { entry, hash, ext }: PackagedFile, assets: PackageContents["assets"]): { isShared: boolean; bytes: number } {
    const stored = this.asset(hash);
    if (stored && this.isOnDisk(stored)) return { isShared: true, bytes: stored.bytes };
    const bytes = assets.get(entry)!;
    if (sha256HexSync(bytes) !== hash) throw new Error(`This package is damaged: "${entry}" does not hold the file that its name promises.`);
    return { isShared: this.storeFile(files, { hash, ext, kind: entry.includes("/fonts/") ? "font" : "image", bytes, hasOriginal: true }), bytes: bytes.length };
  }

  private recordPackagedFonts({ manifest, document, license, assets }: PackageContents): void {
    for (const [family, ref] of Object.entries(document.fonts ?? {})) {
      const data = assets.get(ref);
      const isProtected = manifest.origin?.source === "orvane" && license?.fontRedistribution?.[family] !== "allowed";
      if (data) this.recordFont(family, ref, data, isProtected ? "orvane" : "design");
    }
  }
}

function digestFiles({ assets }: PackageContents): PackagedFile[] {
  return [...assets.keys()].flatMap((entry) => {
    const [, hash, ext] = HASH_RE.exec(entry) ?? [];
    if (!hash || !ext) return [];
    if (ext.length > LONGEST_EXTENSION) throw new Error(`This package cannot be imported: the ending of the file "${entry.slice(0, 100)}…" cannot be used.`);
    return [{ entry, hash, ext }];
  });
}

/** The library may hold a lost file from before: no stored one has capitals in its name. */
const without = (lost: ReadonlySet<string | null>, text: string): string =>
  lost.size > 0 ? text.replace(/[0-9a-f]{64}/g, (digest) => (lost.has(digest) ? digest.toUpperCase() : digest)) : text;

/** Names each file as the package does: a document from elsewhere may give the same file another extension. */
function withRefs(document: DesignDocument, refs: ReadonlyMap<string, AssetRef>): DesignDocument {
  const refFor = (value: string): AssetRef => (value.startsWith("assets/") && refs.get(digestAtEnd(value) ?? "")) || value;
  for (const { owner, key, value } of collectAssetRefs(document)) owner[key] = refFor(value);
  for (const [family, ref] of Object.entries(document.fonts ?? {})) document.fonts![family] = refFor(ref);
  return document;
}
