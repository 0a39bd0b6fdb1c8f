import Database from "better-sqlite3";
import { mkdirSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { beforeEach, expect, test, vi } from "vitest";
import { openLibrary, packageOf, picture, temporaryFolder } from "../tests/library";
import type { Vault } from "./vault";

let home: string;
let root: string;

/** A closed library beside a folder of the person's own. */
beforeEach(() => {
  home = temporaryFolder();
  root = join(home, "library");
  mkdirSync(join(home, "Documents"));
  writeFileSync(join(home, "Documents", "letter.txt"), "Dear Ana");
  const vault = openLibrary(root);
  vault.importPackage(packageOf({ files: [picture("a")] }));
  vault.close();
});
const letter = (): string => readFileSync(join(home, "Documents", "letter.txt"), "utf8");

test.each<[string, { writes?: object[]; removals?: string[]; id?: string }]>([
  ["deletes a folder", { removals: ["../Documents"] }],
  ["deletes a folder behind a link", { removals: ["link/Documents"] }],
  ["deletes everything", { removals: [""] }],
  ["deletes a file", { id: "cut-off", writes: [{ path: "designs/../../Documents/letter.txt", isReplacement: false }] }],
  ["replaces a file", { id: "cut-off", writes: [{ path: "link/Documents/letter.txt", isReplacement: true }] }],
  ["is none", { removals: undefined }],
])("a write that somebody else left is ignored when it %s", (_, plan) => {
  const warned = vi.spyOn(console, "warn").mockReturnValue();
  symlinkSync(home, join(root, "link"));
  const db = new Database(join(root, "vault.db"));
  const last = db.prepare("SELECT value FROM meta WHERE key = 'last_write'").pluck().get();
  db.close();
  mkdirSync(join(root, "writing"));
  writeFileSync(join(root, "writing", "old-0"), "Gotcha");
  writeFileSync(join(root, "writing", "plan.json"), JSON.stringify({ id: last, writes: [], removals: [], ...plan }));
  expect(openLibrary(root).count()).toBe(1);
  expect([letter(), readdirSync(home).sort(), readdirSync(root)]).toEqual(["Dear Ana", ["Documents", "library"], expect.not.arrayContaining(["writing"])]);
  warned.mockRestore();
});

test.each([
  ["../Documents", "INSERT INTO assets (hash, kind, ext, bytes, path) VALUES ('0', 'image', 'png', 1, '../Documents'); INSERT INTO kept_aside VALUES ('0')"],
  ["assets/../../Documents", "UPDATE assets SET path = 'assets/../../Documents'"],
  ['""', "UPDATE assets SET path = ''"],
  ["../../Documents", "PRAGMA foreign_keys = OFF; UPDATE designs SET id = '../../Documents'"],
  ['".."', "PRAGMA foreign_keys = OFF; UPDATE designs SET id = '..'"],
  ['""', "PRAGMA foreign_keys = OFF; UPDATE designs SET id = ''"],
  ["later", "CREATE TRIGGER later AFTER UPDATE ON fonts BEGIN UPDATE assets SET path = '../Documents'; END"],
])("a library that names %s is refused", (name, sql) => {
  const db = new Database(join(root, "vault.db"));
  db.exec(sql);
  db.close();
  expect(() => openLibrary(root)).toThrow(name);
  expect(letter()).toBe("Dear Ana");
});

test("a library opens whatever ids and endings older versions let in", () => {
  const db = new Database(join(root, "vault.db"));
  const insert = db.prepare("INSERT INTO designs (id, name, imported_at, document_path) VALUES (?, '', '', '')");
  for (const id of ["x".repeat(250), "a b", "...", "~", " ", "Ünï&\n😀", "a:b|c"]) insert.run(id);
  db.exec(`UPDATE assets SET path = 'assets\\ab\\${"0".repeat(64)}.${"X".repeat(100)}'`);
  db.close();
  expect(openLibrary(root).count()).toBe(8);
});

/** What a hand-written library does once it is open: its columns hold something else than when it was looked through. */
const DOCUMENTS = "CASE WHEN name IS 'Sea' THEN '../Documents' ELSE 'assets/' || substr(hash, 1, 2) || '/' || hash || '.png' END";

test.each<[string, (vault: Vault, hash: string) => unknown]>([
  ["a picture is deleted", (vault, hash) => vault.removeAsset(hash, { force: true })],
  ["the design with it is deleted, and the library closed", (vault) => { vault.remove("wenu_one"); vault.close(); }],
  ["a lost picture comes back", (vault) => vault.importPackage(packageOf({ files: [picture("a")] }))],
])("a path that changes while the library is open leads nowhere else when %s", (_, work) => {
  vi.spyOn(console, "warn").mockReturnValue();
  const db = new Database(join(root, "vault.db"));
  db.exec(`
    PRAGMA foreign_keys = OFF;
    CREATE TABLE written (hash TEXT PRIMARY KEY, kind, ext, bytes, source, name, path TEXT AS (${DOCUMENTS}));
    INSERT INTO written SELECT hash, kind, ext, bytes, source, name FROM assets;
    DROP TABLE assets;
    ALTER TABLE written RENAME TO assets;
  `);
  db.close();
  const vault = openLibrary(root);
  const { hash } = picture("a");
  vault.renameAsset(hash, "Sea");
  try {
    work(vault, hash);
  } catch (error) {
    expect((error as Error).message).toContain("../Documents");
  }
  expect(letter()).toBe("Dear Ana");
});

test("covers are drawn in the library only", () => {
  expect(() => openLibrary(root).thumbnailDir("../../Documents")).toThrow("../Documents");
});

test("opening a library writes through no link", () => {
  rmSync(join(root, "spare-room"));
  symlinkSync(join(home, "Documents", "letter.txt"), join(root, "spare-room"));
  openLibrary(root);
  expect(letter()).toBe("Dear Ana");
});

test("a folder that a link leads to is never deleted", () => {
  rmSync(join(root, "designs"), { recursive: true });
  symlinkSync(home, join(root, "designs"));
  const db = new Database(join(root, "vault.db"));
  db.exec("PRAGMA foreign_keys = OFF; UPDATE designs SET id = 'Documents'");
  db.close();
  openLibrary(root).remove("Documents");
  expect(letter()).toBe("Dear Ana");
});
