/*
 * Creates, saves, renames, copies, tags and deletes designs, each held as a database row and as
 * JSON files in a folder named by its id. A change to a document queues its files, updates the row
 * and renews the search index within one transaction, so that disk and database move together. The
 * font maps that `Fonts` keeps in memory lie outside the transaction and are told after it.
 * Reading starts from the row: a damaged manifest is rebuilt from it, while a damaged document is
 * an error.
 */
import { cutText, isRecord, WENU_FORMAT_VERSION, type DesignDocument, type DesignPage, type PrintSize } from "@wenucraft/design-format";
import type { DesignOrigin, DesignTerms, PackageManifest } from "@wenucraft/package-io";
import { randomInt } from "node:crypto";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { DesignName } from "./asset-lists";
import { DESIGN_COLUMNS, type DesignRow } from "./design-row";
import type { FileChanges } from "./file-changes";
import { Fonts } from "./fonts";

export interface StoredDesign {
  row: DesignRow;
  manifest: PackageManifest;
  document: DesignDocument;
}

/**
 * Only the size is required; `blankDocument` fills in or leaves out the rest.
 */
export interface NewDesignOptions {
  name?: string;
  width: number;
  height: number;
  unit?: string;
  dpi?: number;
  print?: PrintSize;
  video?: boolean;
}

export interface Removal {
  removed: boolean;
  assetsDeleted: number;
  /**
   * Counts the linked files that stayed because something else uses them, and also those for which
   * the library has no entry.
   */
  assetsKept: number;
  bytesFreed: number;
}

/** Writes what goes with a design, such as unsaved work, in one with a change that gives the design another date, or another id. */
export type Alongside = (files: FileChanges, change: { from: string; to: string; modifiedAt: string }) => void;

const MAX_NAME = 200;
/**
 * Counted after blanks and repeats have gone, so these take up no places.
 */
const MAX_TAGS = 40;

/** Whole designs: a row, a folder with the document and its manifest, tags, and links to the files they use. */
export class Designs extends Fonts {
  /** What the library knows of a design without its files, which may be damaged. */
  row(id: string): DesignRow | null {
    return this.s<DesignRow>(`SELECT ${DESIGN_COLUMNS} FROM designs WHERE id = ?`).get(id) ?? null;
  }

  /**
   * Null means that there is no such row. A row whose document can't be read makes this throw
   * instead, so callers that must cope with damage use `row` or `hasDesign`.
   */
  get(id: string): StoredDesign | null {
    const row = this.row(id);
    return row && { row, manifest: this.readManifest(id), document: this.readDocument(row) };
  }

  createDesign(options: NewDesignOptions): { id: string; document: DesignDocument } {
    const id = newDesignId();
    const document = blankDocument(options);
    const now = new Date().toISOString();
    const { name, width, height, unit, dpi } = document;
    const manifest: PackageManifest = {
      format: "wenu",
      formatVersion: WENU_FORMAT_VERSION,
      id,
      name,
      width,
      height,
      unit,
      dpi,
      pageCount: 1,
      createdAt: now,
      modifiedAt: now,
      generator: "Wenucraft",
      origin: { source: "local" },
    };
    // Serialized once: the same text is written to the file and measured for `doc_bytes`, so the
    // two agree.
    const text = JSON.stringify(document);
    this.transact((files) => {
      this.writeDesign(files, id, text, manifest);
      this.insertDesign({ id, manifest, document, text, now });
      this.reindex(id, document, []);
    });
    return { id, document };
  }

  /** Saves an edited document; every stored file that it names is in use from then on, and no other. */
  updateDocument(id: string, doc: DesignDocument): { saved: boolean; bytes: number } {
    if (!this.hasDesign(id)) return { saved: false, bytes: 0 };
    const now = new Date().toISOString();
    // Fonts are filled in before the document is serialized, because the text decides which files
    // stay linked. A font used by a text box but absent from the map would otherwise lose its
    // link.
    const document = { ...this.withFonts(doc), name: nameFrom(doc.name) };
    const pageCount = document.pages.length;
    const text = JSON.stringify(document);
    const bytes = Buffer.byteLength(text);
    const named = this.takeBackNamed(text);
    this.transact((files) => {
      // The manifest read here is still the former one, as new files wait aside until the end of
      // the transaction; its origin and creation date are carried over.
      this.writeDesign(files, id, text, { ...this.readManifest(id), modifiedAt: now, pageCount });
      // ISO times compare as text in order of time, so `max` keeps a design from looking older
      // than its import. With a clock set back to 10:00 and an import at 10:05, the row gets
      // 10:05.
      this.s("UPDATE designs SET name = ?, page_count = ?, doc_bytes = ?, modified_at = max(?, imported_at) WHERE id = ?").run(document.name, pageCount, bytes, now, id);
      this.linkAll(id, named);
      this.unlinkAllBut(id, named);
      this.reindex(id, document, this.tagsOf(id));
    });
    // After the transaction, since a rollback would not undo a change to the maps in memory.
    this.noteFontMap(id, document);
    return { saved: true, bytes };
  }

  rename(id: string, name: string, alongside?: Alongside): boolean {
    const cleaned = cutText(name.trim(), MAX_NAME);
    // A name that is blank after trimming ends like an unknown id, with false and nothing written.
    // A damaged document throws here, before the transaction begins.
    const design = cleaned ? this.get(id) : null;
    if (!design) return false;
    const now = new Date().toISOString();
    this.transact((files) => {
      const document = { ...design.document, name: cleaned };
      const text = JSON.stringify(document);
      this.writeDesign(files, id, text, { ...design.manifest, name: cleaned, modifiedAt: now });
      this.s("UPDATE designs SET name = ?, doc_bytes = ?, modified_at = max(?, imported_at) WHERE id = ?").run(cleaned, Buffer.byteLength(text), now, id);
      this.reindex(id, document, this.tagsOf(id));
      // The id stays, so `from` and `to` are equal. The callback gets the same `files`, so what it
      // writes is put in place or undone together with the rename.
      alongside?.(files, { from: id, to: id, modifiedAt: now });
    });
    return true;
  }

  /** Copies a design; the copy shares every stored file. */
  duplicate(id: string, name?: string): string | null {
    const design = this.get(id);
    if (!design) return null;
    const now = new Date().toISOString();
    // The copy's life starts now, but its origin stays that of the source. The id and name are
    // replaced later, in `copyDesign`.
    const manifest = { ...design.manifest, createdAt: now, modifiedAt: now };
    const copy = this.transact((files) => this.copyDesign(files, { ...design, manifest }, now, name));
    // The source document will do here, because the copy differs from it only in its name.
    this.noteFontMap(copy.id, design.document);
    return copy.id;
  }

  /** For a transaction: the design as it is given, under an id of its own, with the files, tags and size of the stored one. */
  protected copyDesign(files: FileChanges, { row, manifest, document }: StoredDesign, now: string, name = `${row.name} copy`): DesignName {
    const id = newDesignId();
    const copy = { ...document, name };
    const text = JSON.stringify(copy);
    this.writeDesign(files, id, text, { ...manifest, id, name });
    // Size, origin, licence and `asset_bytes` come from the stored row and not from the manifest
    // passed in, so a caller that alters those in the manifest does not alter them in the row.
    this.s(
      `INSERT INTO designs (id, name, created_at, modified_at, imported_at, document_path, doc_bytes,
         width, height, unit, dpi, page_count, format_version, origin_source, origin_design_id, origin_order_id, license_resale, asset_bytes)
       SELECT ?, ?, ?, ?, ?, ?, ?,
         width, height, unit, dpi, page_count, format_version, origin_source, origin_design_id, origin_order_id, license_resale, asset_bytes
       FROM designs WHERE id = ?`,
    ).run(id, name, now, now, now, documentPath(id), Buffer.byteLength(text), row.id);
    // Only links are copied, not files. They are also what makes `remove` keep a shared file when
    // either of the two designs goes.
    this.s("INSERT INTO design_assets (design_id, hash) SELECT ?, hash FROM design_assets WHERE design_id = ?").run(id, row.id);
    const tags = this.tagsOf(row.id);
    this.insertTags(id, tags);
    this.reindex(id, copy, tags);
    return { id, name };
  }

  tagsOf(id: string): string[] {
    return this.s<{ tag: string }>("SELECT tag FROM tags WHERE design_id = ? ORDER BY tag")
      .all(id)
      .map(({ tag }) => tag);
  }

  /** Replaces a design's tags; answers them as they were stored. */
  setTags(id: string, tags: readonly string[]): string[] {
    // Order matters: trimming and lower-casing come before the set, so that " Red" and "red"
    // become one tag, and the cut comes last. For example, [" Red", "red", " "] gives ["red"].
    const cleaned = [...new Set(tags.map((tag) => String(tag).trim().toLowerCase()))].filter((tag) => tag !== "").slice(0, MAX_TAGS);
    this.transact(() => {
      this.s("DELETE FROM tags WHERE design_id = ?").run(id);
      this.insertTags(id, cleaned);
      // Tags are indexed along with the document's words, so the document has to be read again
      // although it hasn't changed.
      const design = this.get(id);
      if (design) this.reindex(id, design.document, cleaned);
    });
    return cleaned;
  }

  allTags(): { tag: string; count: number }[] {
    return this.s<{ tag: string; count: number }>("SELECT tag, count(*) AS count FROM tags GROUP BY tag ORDER BY count DESC, tag").all();
  }

  /** Deletes a design and the files that nothing else uses; these are kept aside until the library is closed. */
  remove(id: string): Removal {
    if (!this.hasDesign(id)) return { removed: false, assetsDeleted: 0, assetsKept: 0, bytesFreed: 0 };
    const removal = this.transactRemoval((files) => {
      const removal: Removal = { removed: true, assetsDeleted: 0, assetsKept: 0, bytesFreed: 0 };
      // Read before the rows go, because the links that name these files go with them.
      const hashes = this.s<{ hash: string }>("SELECT hash FROM design_assets WHERE design_id = ?").all(id);
      // Must come before the loop: the design's own links would otherwise make each of its files
      // look used.
      this.removeRows(id);
      for (const { hash } of hashes) {
        // A file is in use if another design links it or the user added it as a font. A font entry
        // that merely came with a design doesn't hold its file.
        const isUsed = this.s("SELECT 1 FROM design_assets WHERE hash = ? UNION ALL SELECT 1 FROM fonts WHERE hash = ? AND source = 'upload'").get(hash, hash);
        const asset = isUsed ? undefined : this.asset(hash);
        if (asset) {
          this.keepAside(hash);
          removal.assetsDeleted += 1;
          removal.bytesFreed += asset.bytes;
        } else {
          removal.assetsKept += 1;
        }
      }
      files.remove(join("designs", id));
      // Removals are carried out in this order after the commit. Where the whole folders could be
      // deleted, the single files below are simply not found and are passed over.
      files.remove(join("thumbnails", id));
      // Where their folders are kept elsewhere, by a link, these alone go.
      for (const name of ["document.json", "manifest.json", "license.json"]) files.remove(join("designs", id, name));
      files.remove(join("thumbnails", id, "cover.jpg"));
      return removal;
    });
    this.noteFontMap(id, null);
    return removal;
  }

  hasDesign(id: string): boolean {
    return this.s("SELECT 1 FROM designs WHERE id = ?").get(id) !== undefined;
  }

  /** Takes a design out of the database; its links and tags go with it. */
  protected removeRows(id: string): void {
    this.removeFromIndex(id);
    this.s("DELETE FROM designs WHERE id = ?").run(id);
  }

  protected insertTags(id: string, tags: readonly string[]): void {
    // A tag that the design already has is skipped instead of failing the transaction.
    for (const tag of tags) this.s("INSERT OR IGNORE INTO tags (design_id, tag) VALUES (?, ?)").run(id, tag);
  }

  /**
   * Nothing reaches its final place here: both files wait in `files` until the transaction applies
   * them.
   */
  protected writeDesign(files: FileChanges, id: string, text: string, manifest: PackageManifest): void {
    files.write(documentPath(id), text);
    files.write(join("designs", id, "manifest.json"), JSON.stringify(manifest, null, 2));
  }

  /** Makes a design's row from its manifest; one from elsewhere may lack fields or hold odd ones. */
  protected insertDesign(design: { id: string; manifest: PackageManifest; document: DesignDocument; text: string; now: string; terms?: DesignTerms; assetBytes?: number }): void {
    const { id, manifest, document, text, now, terms, assetBytes = 0 } = design;
    // A manifest may come without an origin, hence the optional access below. The page count falls
    // back to the document's pages only if it is no finite number: "3" is replaced by the real
    // count, while 0 stays 0.
    const { origin } = manifest;
    this.s(
      `INSERT INTO designs (id, name, width, height, unit, dpi, page_count, format_version, origin_source, origin_design_id, origin_order_id,
         license_resale, created_at, modified_at, imported_at, document_path, doc_bytes, asset_bytes)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    ).run(
      id,
      nameFrom(manifest.name),
      numberOrNull(manifest.width),
      numberOrNull(manifest.height),
      textOrNull(manifest.unit),
      numberOrNull(manifest.dpi),
      numberOrNull(manifest.pageCount) ?? document.pages?.length ?? 0,
      numberOrNull(manifest.formatVersion),
      textOrNull(origin?.source),
      textOrNull(origin?.designId),
      textOrNull(origin?.orderId),
      textOrNull(terms?.resale),
      textOrNull(manifest.createdAt),
      textOrNull(manifest.modifiedAt),
      now,
      documentPath(id),
      Buffer.byteLength(text),
      assetBytes,
    );
  }

  /** From the database where its file is damaged, which would else keep an intact design out of reach. */
  protected readManifest(id: string): PackageManifest {
    try {
      return this.readJson<PackageManifest>(id, "manifest.json");
    } catch (error) {
      console.warn(`vault: the manifest of ${id} could not be read: ${(error as Error).message}`);
      // The row must exist, as the callers here have made sure. Its three origin columns are split
      // off to rebuild the nested `origin`; the other columns already bear the manifest's field
      // names.
      const { source, designId, orderId, ...known } = this.s<PackageManifest & DesignOrigin>(
        `SELECT format_version AS formatVersion, id, name, width, height, unit, dpi, page_count AS pageCount, created_at AS createdAt,
           modified_at AS modifiedAt, origin_source AS source, origin_design_id AS designId, origin_order_id AS orderId FROM designs WHERE id = ?`,
      ).get(id)!;
      return { ...known, format: "wenu", generator: "Wenucraft", origin: { source, designId, orderId } };
    }
  }

  readDocument({ id, name }: DesignRow): DesignDocument {
    try {
      const document = this.readJson<DesignDocument>(id, "document.json");
      // Valid JSON without a list of pages counts as damaged too, so callers can rely on `pages`.
      if (!Array.isArray(document.pages)) throw new Error("It holds no pages.");
      return document;
    } catch (cause) {
      throw new Error(`The file of “${name}” in the library is damaged or missing. Import the design again from a .wenu package, or put back its folder from a backup.`, { cause });
    }
  }

  /**
   * Throws alike for a missing file, broken JSON and JSON that isn't a record; the two readers
   * above decide what that means.
   */
  protected readJson<Content>(id: string, name: string): Content {
    const content: unknown = JSON.parse(readFileSync(join(this.root, "designs", id, name), "utf8"));
    if (!isRecord(content)) throw new Error(`${name} holds no record.`);
    return content as Content;
  }
}

function newDesignId(): string {
  // Each draw from 0 to 35 gives one character, 10 being "a" and 35 "z". Five of them make 36^5,
  // about 60 million, endings for ids made in the same millisecond.
  const random = Array.from({ length: 5 }, () => randomInt(36).toString(36)).join("");
  return `wenu_${Date.now().toString(36)}_${random}`;
}

function blankDocument({ name, width, height, unit, dpi, print, video }: NewDesignOptions): DesignDocument {
  // Spreading false or undefined adds nothing, so the key is absent unless `video` is set.
  const page: DesignPage = { page_num: 1, elements: [], background: "#ffffff", ...(video && { effect: "effect1" }) };
  // Sizes become whole numbers of at least 1: 0.4 rounds to 0 and is raised to 1. An empty unit or
  // a `dpi` of 0 gets the default as well.
  return {
    name: cutText((name ?? "").trim(), MAX_NAME) || "Untitled design",
    width: Math.max(1, Math.round(width)),
    height: Math.max(1, Math.round(height)),
    unit: unit || "px",
    dpi: dpi || 300,
    pages: [page],
    fonts: {},
    ...(print && { print }),
    ...(video && { video: true }),
  };
}

function documentPath(id: string): string {
  // Relative to the library folder, as `FileChanges` requires; the row stores the same path.
  return join("designs", id, "document.json");
}

/** A document from elsewhere may name itself by a number, or not at all. */
const nameFrom = (name: unknown): string => (typeof name === "number" ? String(name) : textOrNull(name) ?? "Untitled");

/**
 * An empty string counts as missing, which is why `nameFrom` turns "" into "Untitled".
 */
function textOrNull(value: unknown): string | null {
  return typeof value === "string" && value !== "" ? value : null;
}

function numberOrNull(value: unknown): number | null {
  return typeof value === "number" && Number.isFinite(value) ? value : null;
}
