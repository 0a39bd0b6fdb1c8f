import type { Database, Statement } from "better-sqlite3";
import { randomUUID } from "node:crypto";
import { type Stats, statSync } from "node:fs";
import { join } from "node:path";
import { openDatabase } from "./database";
import { FileChanges, settle } from "./file-changes";
import { isDiskFull, withSpareRoom } from "./full-disk";
import { KeptAside } from "./kept-aside";

/** The library folder and its database, changed together. */
export class Store {
  db!: Database;
  protected aside!: KeptAside;
  private readonly stmts = new Map<string, Statement>();
  /** The file that was opened as the database. */
  private opened: Stats | undefined;

  /** `root` is the absolute path of the library folder. */
  constructor(readonly root: string) {
    this.connect();
  }

  private connect(): void {
    this.stmts.clear();
    this.db = openDatabase(this.root);
    this.opened = this.findDatabase();
    this.aside = new KeptAside(this.root, this.db, this.aside?.needed);
  }

  close(): void {
    if (!this.db.open) return;
    this.followDisk();
    this.clearAside();
    this.db.close();
  }

  /**
   * Every write goes through here. Where the disk is full, the files that are kept aside go, and the work is tried again:
   * it may begin twice.
   */
  withRoom<Answer>(work: () => Answer): Answer {
    this.requireDisk();
    try {
      return work();
    } catch (error) {
      if (!isDiskFull(error) || !this.aside.clear()) throw error;
      return work();
    } finally {
      this.foldLog();
    }
  }

  /** Where its disk was taken off by force, an empty folder may stand, and the database still answers. */
  requireDisk(): void {
    if (!this.findDatabase()) throw new Error("Connect the library's disk again.");
  }

  /**
   * A disk that was pulled out comes back as another one, and what was open on the former fails for good. A backup that is put
   * back takes the database's place, and what is written to the former file is lost. The database is opened again. Call it while
   * nothing is being written.
   */
  followDisk(): void {
    const found = this.findDatabase();
    // An empty one is still being copied there: opened, it would become a new library.
    if (!found?.size || (found.dev === this.opened?.dev && found.ino === this.opened.ino)) return;
    try {
      withSpareRoom(this.root, () => {
        // As it closes, the former connection deletes the log that lies here now: what that holds goes into the database first.
        openDatabase(this.root).close();
        this.db.close();
        this.connect();
        this.settleFiles();
      });
    } catch {
      // It is damaged, as whatever needs it will say.
    }
  }

  private findDatabase(): Stats | undefined {
    try {
      return statSync(join(this.root, "vault.db"));
    } catch {
      return undefined;
    }
  }

  /** Deletes for good what is kept aside. Where that fails, the files go another time. */
  clearAside(): void {
    try {
      this.withRoom(() => this.aside.clear());
    } catch (error) {
      console.warn(`vault: deleted files could not be cleared away: ${(error as Error).message}`);
    }
  }

  /**
   * Leaves the database's log empty. In a folder that is synchronised between computers, one computer's log may lie
   * beside the other's database, and would be read into it.
   */
  private foldLog(): void {
    try {
      this.db.pragma("wal_checkpoint(TRUNCATE)");
    } catch {
      // On a full disk the log keeps what was written until the next time.
    }
  }

  /** The one prepared statement for this text; it lives as long as the connection. */
  protected s<Row = unknown>(sql: string): Statement<unknown[], Row> {
    let statement = this.stmts.get(sql);
    if (!statement) {
      statement = this.db.prepare(sql);
      this.stmts.set(sql, statement);
    }
    return statement as Statement<unknown[], Row>;
  }

  /** Look-ups made in here see one state of the library, and cost a fraction of what they do one by one. */
  reading<Answer>(work: () => Answer): Answer {
    return this.db.transaction(work)();
  }

  /** Changes rows and files as one: all of it takes effect or nothing does, even when the process ends in the middle. */
  protected transact<Answer>(work: (files: FileChanges) => Answer): Answer {
    return this.withRoom(() => this.attempt(work));
  }

  /** As `transact`, for work that deletes. */
  protected transactRemoval<Answer>(work: (files: FileChanges) => Answer): Answer {
    // Spare room is kept also where the work fails.
    this.requireDisk();
    return withSpareRoom(this.root, () => this.transact(work));
  }

  private attempt<Answer>(work: (files: FileChanges) => Answer): Answer {
    this.settleFiles();
    try {
      return this.db.transaction(() => {
        const files = new FileChanges(this.root);
        const answer = work(files);
        if (!files.isEmpty) {
          const id = randomUUID();
          this.s("INSERT OR REPLACE INTO meta (key, value) VALUES ('last_write', ?)").run(id);
          files.apply(id);
        }
        return answer;
      })();
    } finally {
      this.settleFiles();
    }
  }

  protected settleFiles(): void {
    settle(this.root, () => this.s<{ value: string }>("SELECT value FROM meta WHERE key = 'last_write'").get()?.value);
  }
}
