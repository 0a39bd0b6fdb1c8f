import type { Database, Statement } from "better-sqlite3";
import { DigestsIn } from "./digests";
import { removeOwn } from "./file-changes";
import { documentText, unsavedWork } from "./texts";

interface KeptFile {
  hash: string;
  path: string;
  /** The ids of the fonts in it: a text may name nothing else. */
  fonts: string | null;
}

/**
 * Files that went with a deleted design, or because nothing used them. They stay where they are while the library is open:
 * a copied picture or an undo may still show them, and whatever is stored with their names takes them back.
 */
export class KeptAside {
  private readonly files: Statement<[], KeptFile>;
  private readonly add: Statement<[string]>;
  private readonly release: Statement<[string]>;

  constructor(
    private readonly root: string,
    private readonly db: Database,
    /** Named by what was to be stored since they were put aside. */
    readonly needed = new Set<string>(),
  ) {
    this.files = db.prepare("SELECT hash, path, (SELECT group_concat(family) FROM fonts WHERE fonts.hash = assets.hash) AS fonts FROM kept_aside JOIN assets USING (hash)");
    this.add = db.prepare("INSERT OR IGNORE INTO kept_aside (hash) VALUES (?)");
    this.release = db.prepare("DELETE FROM kept_aside WHERE hash = ?");
  }

  keep(hash: string): void {
    this.needed.delete(hash);
    this.add.run(hash);
  }

  /** Answers whether there were any. */
  takeBack(isNamed: (file: KeptFile) => boolean): boolean {
    const named = this.files.all().filter(isNamed);
    // On a full disk the database may fail to note it: they stay all the same.
    for (const { hash } of named) this.needed.add(hash);
    for (const { hash } of named) this.release.run(hash);
    return named.length > 0;
  }

  /**
   * Deletes them for good, but for those that a design or its unsaved work names by now. Answers whether there were any.
   * The files go before the database is written to: on a full disk it needs their room.
   */
  clear(): boolean {
    const files = this.files.all();
    if (files.length === 0) return false;
    const uses = this.usesOf(files);
    // An older version of the app, which knows of no files kept aside, may have put them to use.
    const inUse = this.db.prepare<[], string>("SELECT hash FROM design_assets UNION SELECT hash FROM fonts WHERE source = 'upload'").pluck().all();
    const staying = new Set([...this.needed, ...inUse, ...uses.map(({ hash }) => hash)]);
    const going = files.filter(({ hash }) => !staying.has(hash));
    for (const { path } of going) removeOwn(this.root, path);
    this.db.transaction(() => {
      for (const { design, hash } of uses) this.db.prepare("INSERT OR IGNORE INTO design_assets (design_id, hash) VALUES (?, ?)").run(design, hash);
      for (const { hash } of files) this.release.run(hash);
      for (const { hash } of going) {
        this.db.prepare("DELETE FROM fonts WHERE hash = ?").run(hash);
        this.db.prepare("DELETE FROM assets WHERE hash = ?").run(hash);
      }
    })();
    return going.length > 0;
  }

  /** A design may name a file that it never linked: one that it had lost, and that came back with another design. */
  private usesOf(files: KeptFile[]): { design: string; hash: string }[] {
    const unsaved = unsavedWork(this.root);
    return this.db.prepare<[], string>("SELECT id FROM designs").pluck().all().flatMap((design) => {
      const text = `${documentText(this.root, design)} ${unsaved.get(design)}`;
      return files.filter(namedIn(text, new DigestsIn(text))).map(({ hash }) => ({ design, hash }));
    });
  }
}

/** A text names a font's file by the font's id as well. */
export const namedIn = (text: string, digests: DigestsIn) => ({ hash, fonts }: KeptFile): boolean =>
  digests.has(hash) || (fonts?.split(",").some((font) => text.includes(font)) ?? false);
