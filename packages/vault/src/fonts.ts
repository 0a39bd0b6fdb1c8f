import { collectFontIds, readFontName, type AssetRef, type DesignDocument, type ManagedFontId } from "@wenucraft/design-format";
import { sha256Hex } from "@wenucraft/package-io";
import { randomBytes } from "node:crypto";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { Assets, cleanExtension } from "./assets";
import { digestAtEnd } from "./digests";

/**
 * "upload": the user's own, kept even when no design uses it; "design": arrived with a design;
 * "orvane": arrived with a bought design, and may not be passed on.
 */
export type FontSource = "design" | "upload" | "orvane";

export interface FontListRow {
  family: ManagedFontId;
  name: string;
  ref: AssetRef;
  source: FontSource;
  /** Designs that use the file. */
  usedBy: number;
}

/** Every font of the library under the id that documents use: one id is one font in every design. */
export class Fonts extends Assets {
  /** The `fonts` map of every stored document that has one, read when first needed and then kept in step. */
  private fontMaps: Map<string, Record<ManagedFontId, AssetRef>> | null = null;

  fontNameOf(bytes: Uint8Array): string | null {
    return readFontName(bytes);
  }

  /** Adds a font file of the user's to the library; no design uses it yet. */
  async addFont(bytes: Uint8Array, ext: string, fallbackName = "Font"): Promise<{ family: ManagedFontId; name: string; shared: boolean; ref: AssetRef }> {
    const hash = await sha256Hex(bytes);
    const font = this.transact((files) => {
      this.storeFile(files, { hash, ext: cleanExtension(ext, "ttf"), kind: "font", bytes });
      const known = this.s<{ family: string; name: string }>("SELECT family, name FROM fonts WHERE hash = ? ORDER BY added_at, rowid").get(hash);
      if (known) {
        this.s("UPDATE fonts SET source = 'upload' WHERE hash = ?").run(hash);
        return { ...known, shared: true };
      }
      const family = `zunFont${randomBytes(12).toString("hex")}`;
      const name = this.fontNameOf(bytes) ?? fallbackName;
      this.insertFont(family, hash, name, "upload");
      return { family, name, shared: false };
    });
    return { ...font, ref: this.packageRefFor(hash)! };
  }

  /** Notes a font that a design carries; an id that is known keeps its file. */
  recordFont(family: ManagedFontId, ref: AssetRef, data: Uint8Array, source: "design" | "orvane"): void {
    const hash = digestAtEnd(ref);
    if (!hash || !this.asset(hash)) return;
    this.insertFont(family, hash, this.fontNameOf(data) ?? family, source);
    if (source === "orvane") this.s("UPDATE fonts SET source = 'orvane' WHERE hash = ? AND source = 'design'").run(hash);
  }

  /** The document with every font it uses in its `fonts` map. */
  withFonts<Doc extends DesignDocument>(doc: Doc): Doc {
    const fonts = { ...doc.fonts };
    for (const family of collectFontIds(doc)) {
      const ref = Object.hasOwn(fonts, family) ? null : this.findFontRef(family);
      if (ref) fonts[family] = ref;
    }
    return { ...doc, fonts };
  }

  /** The font's file, wherever the library holds it. */
  findFontRef(family: ManagedFontId): AssetRef | null {
    const known = this.s<{ hash: string }>("SELECT hash FROM fonts WHERE family = ?").get(family);
    if (known) return this.packageRefFor(known.hash);
    this.fontMaps ??= this.readFontMaps();
    for (const fonts of this.fontMaps.values()) {
      const ref = Object.hasOwn(fonts, family) ? fonts[family] : null;
      if (typeof ref === "string" && this.resolve(ref)) return ref;
    }
    return null;
  }

  listFonts(): FontListRow[] {
    return this.s<Omit<FontListRow, "ref"> & { hash: string }>(
      `SELECT family, fonts.name, fonts.source, hash, (SELECT count(*) FROM design_assets WHERE design_assets.hash = fonts.hash) AS usedBy
       FROM fonts WHERE hash NOT IN (SELECT hash FROM kept_aside) ORDER BY fonts.name COLLATE NOCASE`,
    )
      .all()
      .map(({ hash, ...font }) => ({ ...font, ref: this.packageRefFor(hash)! }));
  }

  /** The document's fonts that may not be passed on; a copy that the user added is theirs to share. */
  protectedFonts(doc: Pick<DesignDocument, "fonts">): { family: ManagedFontId; name: string }[] {
    return Object.entries(doc.fonts ?? {}).flatMap(([family, ref]) => {
      const font = this.s<{ name: string; source: FontSource }>(
        "SELECT name, source FROM fonts WHERE family = ? OR hash = ? ORDER BY source = 'upload' DESC, source = 'orvane' DESC, family = ? DESC LIMIT 1",
      ).get(family, digestAtEnd(ref), family);
      return font?.source === "orvane" ? [{ family, name: font.name }] : [];
    });
  }

  /** Lists the fonts that designs carry in a library made before it had a font list. */
  protected backfillFonts(): void {
    const isDue = this.s("SELECT 1 WHERE EXISTS (SELECT 1 FROM assets WHERE kind = 'font') AND NOT EXISTS (SELECT 1 FROM fonts)").get();
    if (!isDue) return;
    this.transact(() => {
      for (const fonts of this.readFontMaps().values()) {
        for (const [family, ref] of Object.entries(fonts)) {
          const path = typeof ref === "string" ? this.resolve(ref) : null;
          const data = path && readFont(path);
          if (data) this.recordFont(family, ref, data, "design");
        }
      }
    });
  }

  protected markOrvaneFonts(): void {
    this.s(
      `UPDATE fonts SET source = 'orvane' WHERE source = 'design' AND hash IN (
         SELECT hash FROM design_assets JOIN designs ON designs.id = design_id WHERE origin_source = 'orvane')`,
    ).run();
  }

  /** Call it after a document has been stored, or with null after its design has gone. */
  protected noteFontMap(id: string, doc: DesignDocument | null): void {
    if (doc?.fonts) this.fontMaps?.set(id, { ...doc.fonts });
    else this.fontMaps?.delete(id);
  }

  private readFontMaps(): Map<string, Record<ManagedFontId, AssetRef>> {
    const maps = new Map<string, Record<ManagedFontId, AssetRef>>();
    for (const { id } of this.s<{ id: string }>("SELECT id FROM designs ORDER BY rowid").all()) {
      try {
        const { fonts } = JSON.parse(readFileSync(join(this.root, "designs", id, "document.json"), "utf8")) as DesignDocument;
        if (fonts) maps.set(id, fonts);
      } catch {
        // A design that can't be read has no fonts to offer.
      }
    }
    return maps;
  }

  private insertFont(family: ManagedFontId, hash: string, name: string, source: FontSource): void {
    this.s(
      `INSERT INTO fonts (family, hash, name, source, added_at) VALUES (?, ?, ?, ?, ?) ON CONFLICT (family) DO UPDATE
       SET hash = excluded.hash, name = excluded.name, source = excluded.source WHERE hash IN (SELECT hash FROM kept_aside)`,
    ).run(family, hash, name, source, new Date().toISOString());
  }
}

function readFont(path: string): Buffer | null {
  try {
    return readFileSync(path);
  } catch (error) {
    console.warn(`vault: a font could not be read: ${error instanceof Error ? error.message : String(error)}`);
    return null;
  }
}
