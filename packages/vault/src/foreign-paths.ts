import type { Database } from "better-sqlite3";
import { existsSync, realpathSync } from "node:fs";
import { dirname, join, sep } from "node:path";

/** Also with the separators of a library that was made on Windows. */
const STORED_FILE = /^assets[/\\][0-9a-f]{2}[/\\][0-9a-f]{64}\.[^/\\]+$/;

/** Whether an id can name a design's folder. */
export const isFolderName = (id: unknown): id is string => typeof id === "string" && id !== "" && !/[/\\\0]/.test(id) && id !== "." && id !== "..";

/** What a library names, it deletes and replaces in time: in one that somebody else wrote, these could be files of yours. */
export function refuseForeignPaths(db: Database): void {
  const all = (sql: string) => db.prepare<[], string>(sql).pluck().all();
  const foreign = [
    ...all("SELECT id FROM designs").filter((id) => !isFolderName(id)),
    ...all("SELECT path FROM assets").filter((path) => !STORED_FILE.test(path)),
    // They could bring in others later.
    ...all("SELECT name FROM sqlite_schema WHERE type IN ('trigger', 'view')"),
  ];
  if (foreign.length > 0) throw new Error(`it names "${foreign[0]}", which Wenucraft never does. Opening it could delete or replace other files.`);
}

/** Asked again before anything is written or deleted: a hand-written database can name another path than when it was opened. */
export function requireOwnPath(path: string): void {
  const [folder, ...names] = path.split(sep);
  const isOwn = STORED_FILE.test(path) || (["designs", "thumbnails", "recovery"].includes(folder!) && names.length > 0 && names.every(isFolderName));
  if (!isOwn) throw new Error(`The library names "${path}", which Wenucraft never does. Nothing was changed there.`);
}

/** Whether a path stays in the library's folder, also where a link stands in its way. */
export function staysInside(root: string, path: string): boolean {
  let folder = dirname(join(root, path));
  while (!existsSync(folder)) folder = dirname(folder);
  return (realpathSync(folder) + sep).startsWith(realpathSync(root) + sep);
}
