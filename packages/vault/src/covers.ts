import { join } from "node:path";
import { requireOwnPath } from "./foreign-paths";
import { Search } from "./search";

const COVER_DUE = "cover_due:";

/** Where designs have their covers, and which of them are due. */
export class Covers extends Search {
  /** The folder for a design's cover, which is drawn elsewhere. */
  thumbnailDir(id: string): string {
    const path = join("thumbnails", id);
    requireOwnPath(path);
    this.requireDisk();
    return join(this.root, path);
  }

  /** Remembers that a cover is older than its design, also when the app ends before it is drawn. */
  noteCoverDue(id: string, isDue: boolean): void {
    const note = isDue ? "INSERT OR REPLACE INTO meta (key, value) VALUES (?, '')" : "DELETE FROM meta WHERE key = ?";
    this.withRoom(() => this.s(note).run(COVER_DUE + id));
  }

  /** Those that were noted first come first. */
  coversDue(): string[] {
    const keys = this.s<string>("SELECT key FROM meta WHERE substr(key, 1, ?) = ? ORDER BY rowid").pluck().all(COVER_DUE.length, COVER_DUE) as string[];
    return keys.map((key) => key.slice(COVER_DUE.length));
  }

  setCover(id: string, relPath: string): void {
    this.withRoom(() => this.s("UPDATE designs SET cover_path = ? WHERE id = ?").run(relPath, id));
  }
}
