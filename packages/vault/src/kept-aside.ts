import type { Database, Statement } from "better-sqlite3";
import { join } from "node:path";
import { removeIfPossible } from "./file-changes";

interface KeptFile {
  hash: string;
  path: string;
}

/**
 * Files that went with a deleted design, or because nothing used them. They stay where they are while the library is open:
 * a copied picture or an undo may still show them, and whatever is stored with their names takes them back.
 */
export class KeptAside {
  private readonly files: Statement<[], KeptFile>;
  private readonly add: Statement<[string]>;
  private readonly release: Statement<[string]>;

  constructor(private readonly root: string, private readonly db: Database) {
    this.files = db.prepare("SELECT hash, path FROM kept_aside JOIN assets USING (hash)");
    this.add = db.prepare("INSERT OR IGNORE INTO kept_aside (hash) VALUES (?)");
    this.release = db.prepare("DELETE FROM kept_aside WHERE hash = ?");
  }

  get isEmpty(): boolean {
    return this.files.get() === undefined;
  }

  keep(hash: string): void {
    this.add.run(hash);
  }

  /** Answers whether there were any. */
  takeBack(isNamed: (hash: string) => boolean): boolean {
    const named = this.files.all().filter(({ hash }) => isNamed(hash));
    for (const { hash } of named) this.release.run(hash);
    return named.length > 0;
  }

  /** Deletes them for good. The files go first: on a full disk the database needs their room. Answers whether there were any. */
  clear(): boolean {
    const files = this.files.all();
    for (const { path } of files) removeIfPossible(join(this.root, path));
    this.db.transaction(() => {
      for (const { hash } of files) {
        this.db.prepare("DELETE FROM fonts WHERE hash = ?").run(hash);
        this.db.prepare("DELETE FROM assets WHERE hash = ?").run(hash);
      }
    })();
    return files.length > 0;
  }
}
