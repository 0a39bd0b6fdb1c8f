import Database from "better-sqlite3";
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, renameSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { openLibrary, packageOf, picture, reopen, temporaryFolder } from "../tests/library";
import { Vault } from "./vault";

const version = (vault: Vault): unknown => vault.db.prepare("SELECT value FROM meta WHERE key = 'schema_version'").pluck().get();

const logOf = ({ root }: Vault): number => statSync(join(root, "vault.db-wal")).size;

test("an empty folder becomes a library", () => {
  const vault = openLibrary(join(temporaryFolder(), "new", "library"));
  expect(["vault.db", "designs", "assets", "thumbnails"].map((name) => existsSync(join(vault.root, name)))).toEqual([true, true, true, true]);
  expect(version(vault)).toBe("1");
  expect(logOf(vault)).toBe(0);
  expect(vault.stats()).toEqual({ designs: 0, assets: 0, assetBytes: 0, dedupSaved: 0 });
});

test("a library of an earlier build is brought up to date", () => {
  const vault = openLibrary();
  vault.importPackage(packageOf({ files: [picture("a")] }));
  vault.importPackage(packageOf({ id: "wenu_two", name: "Two" }));
  vault.db.exec("ALTER TABLE assets DROP COLUMN source; ALTER TABLE assets DROP COLUMN name; ALTER TABLE designs DROP COLUMN index_row; DELETE FROM meta");

  const upgraded = reopen(vault);
  expect(version(upgraded)).toBe("1");
  expect(upgraded.listAssets()).toMatchObject([{ source: "design", name: null }]);
  upgraded.rename("wenu_one", "Renamed");
  expect([upgraded.count("one"), upgraded.count("renamed"), upgraded.count("two")]).toEqual([0, 1, 1]);
});

test("a library of a later version is refused and left alone", () => {
  const root = temporaryFolder();
  Vault.open(root).close();
  const db = new Database(join(root, "vault.db"));
  db.exec("UPDATE meta SET value = '2' WHERE key = 'schema_version'");
  expect(() => Vault.open(root)).toThrow("vault schema is v2; this build understands up to v1. Update Wenucraft.");
  expect(db.prepare("SELECT value FROM meta WHERE key = 'schema_version'").pluck().get()).toBe("2");
  db.close();
});

test.each<[string, (vault: Vault, id: string) => unknown]>([
  ["a save", (vault, id) => vault.rename(id, "New")],
  ["a cover", (vault, id) => vault.setCover(id, "cover.jpg")],
  ["a cover that is due", (vault, id) => vault.noteCoverDue(id, true)],
  ["a picture's name", (vault) => vault.renameAsset(picture("a").hash, "Sea")],
])("%s leaves no log that could be read into another computer's copy of the library", (_, write) => {
  const vault = openLibrary();
  const { id } = vault.importPackage(packageOf({ files: [picture("a")] }));
  const again = reopen(vault);
  write(again, id);
  expect(logOf(again)).toBe(0);
});

test("a backup that is put back while the library is open counts from then on, with the pictures of a design that was deleted since", () => {
  const vault = openLibrary();
  vault.importPackage(packageOf({ files: [picture("a")] }));
  const database = join(vault.root, "vault.db");
  copyFileSync(database, `${database}.part`);
  vault.remove("wenu_one");
  renameSync(`${database}.part`, database);
  vault.followDisk();
  vault.createDesign({ name: "New", width: 10, height: 10 });
  const again = reopen(vault);
  expect(again.list().map(({ name }) => name).sort()).toEqual(["New", "One"]);
  expect(existsSync(again.resolve(picture("a").ref)!)).toBe(true);
});

test("a save counts also where the full disk leaves its log", () => {
  const vault = openLibrary();
  const { id, document } = vault.createDesign({ width: 10, height: 10 });
  vi.spyOn(vault.db, "pragma").mockImplementation(() => {
    throw Object.assign(new Error("full"), { code: "SQLITE_FULL" });
  });
  expect(vault.updateDocument(id, { ...document, name: "Saved" }).saved).toBe(true);
  expect(reopen(vault).get(id)!.row.name).toBe("Saved");
});

test("a write that can't be undone keeps no library shut, and nothing of it is thrown away", () => {
  const warned = vi.spyOn(console, "warn").mockImplementation(() => {});
  const vault = openLibrary();
  vault.close();
  const folder = join(vault.root, "writing");
  mkdirSync(folder);
  writeFileSync(join(folder, "old-0"), "the only copy");
  writeFileSync(join(folder, "plan.json"), JSON.stringify({ id: "cut-off", writes: [{ path: `designs/${"x".repeat(300)}/document.json`, isReplacement: true }], removals: [] }));
  const again = openLibrary(vault.root);
  expect(again.createDesign({ width: 10, height: 10 }).id).toMatch(/^wenu_/);
  const aside = readdirSync(vault.root).find((name) => name.startsWith("not-put-back-"))!;
  expect(readFileSync(join(vault.root, aside, "old-0"), "utf8")).toBe("the only copy");
  expect(warned).toHaveBeenCalledOnce();
  warned.mockRestore();
});
