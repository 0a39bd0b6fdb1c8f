import { Covers } from "./covers";

export type AssetKind = "image" | "font";

/** "design": arrived in a package; "upload": the user added it; "sprite": a sheet that the editor made. */
export type AssetSource = "design" | "upload" | "sprite";

export interface AssetRow {
  hash: string;
  /** Clips, sounds and shapes count as "image" too. */
  kind: AssetKind;
  ext: string;
  bytes: number;
  /** Relative to the library folder. */
  path: string;
  source: AssetSource;
  name: string | null;
}

export interface AssetListRow extends AssetRow {
  /** Designs that use the file, and one more for a font that the user added. */
  usedBy: number;
}

/** What all stored files, or the unused ones, come to. */
export interface AssetTotals {
  files: number;
  bytes: number;
  /** How often they are used. */
  uses: number;
  /** Bytes that a copy for each use would take on top. */
  saved: number;
}

export interface DesignName {
  id: string;
  name: string;
}

/** Every file of the library with its uses; what is kept aside is no longer part of it. */
const USED_FILES = `
  SELECT hash, kind, ext, bytes, path, source, name, assets.rowid AS added, coalesce(links.n, 0) + coalesce(uploads.n, 0) AS usedBy
  FROM assets
  LEFT JOIN (SELECT hash, count(*) AS n FROM design_assets GROUP BY hash) AS links USING (hash)
  LEFT JOIN (SELECT hash, count(*) AS n FROM fonts WHERE source = 'upload' GROUP BY hash) AS uploads USING (hash)
  WHERE hash NOT IN (SELECT hash FROM kept_aside)`;

/** What the library stores, in lists and in sums. */
export class AssetLists extends Covers {
  designsUsing(hash: string): DesignName[] {
    return this.s<DesignName>(
      "SELECT designs.id, designs.name FROM design_assets JOIN designs ON designs.id = design_assets.design_id WHERE hash = ? ORDER BY designs.name",
    ).all(hash);
  }

  /** For each of these files the names of the designs that use it, in one query: a list holds thousands. */
  designNames(hashes: string[]): string[][] {
    const names = hashes.map((): string[] => []);
    const links = this.s<[number, string]>(
      "SELECT key, name FROM json_each(?) CROSS JOIN design_assets ON hash = value CROSS JOIN designs ON designs.id = design_id ORDER BY name",
    );
    for (const [index, name] of links.raw().all(JSON.stringify(hashes))) names[index]!.push(name);
    return names;
  }

  /** The most needless first: least used, then largest. */
  listAssets({ orphansOnly = false, limit = 500 }: { orphansOnly?: boolean; limit?: number } = {}): AssetListRow[] {
    return this.s<AssetListRow>(`SELECT * FROM (${USED_FILES}) ${orphansOnly ? "WHERE usedBy = 0" : ""} ORDER BY usedBy, bytes DESC LIMIT ?`).all(limit);
  }

  /** Files with one of these endings, the newest first; sheets that the editor made are left out. */
  newestAssets(endings: string[], { limit, kind }: { limit: number; kind?: AssetKind }): AssetListRow[] {
    return this.s<AssetListRow>(
      `SELECT * FROM (${USED_FILES}) WHERE lower(ext) IN (SELECT value FROM json_each(?)) AND source <> 'sprite' AND kind = coalesce(?, kind)
       ORDER BY added DESC LIMIT ?`,
    ).all(JSON.stringify(endings), kind ?? null, limit);
  }

  assetTotals({ orphansOnly = false }: { orphansOnly?: boolean } = {}): AssetTotals {
    return this.s<AssetTotals>(
      `SELECT count(*) AS files, coalesce(sum(bytes), 0) AS bytes, coalesce(sum(usedBy), 0) AS uses, coalesce(sum(bytes * max(0, usedBy - 1)), 0) AS saved
       FROM (${USED_FILES}) ${orphansOnly ? "WHERE usedBy = 0" : ""}`,
    ).get()!;
  }

  stats(): { designs: number; assets: number; assetBytes: number; dedupSaved: number } {
    return this.s<{ designs: number; assets: number; assetBytes: number; dedupSaved: number }>(
      `SELECT (SELECT count(*) FROM designs) AS designs, count(*) AS assets, coalesce(sum(bytes), 0) AS assetBytes,
         (SELECT coalesce(sum(bytes), 0) FROM design_assets JOIN assets USING (hash)) - coalesce(sum(bytes), 0) AS dedupSaved
       FROM assets WHERE hash NOT IN (SELECT hash FROM kept_aside)`,
    ).get()!;
  }
}
