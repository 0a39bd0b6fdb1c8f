import { existsSync, mkdirSync, readdirSync, renameSync, rmdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { font, openLibrary, packageOf, picture, reopen } from "../tests/library";
import { watchWrites } from "../tests/write-steps";
import type { Vault } from "./vault";

const photo = picture("photo");
const serif = font("serif");
const FONT = `zunFont${"a".repeat(24)}`;
const withPhoto = packageOf({ files: [photo, serif], fonts: { [FONT]: serif.ref }, manifest: { origin: { source: "orvane" } } });
const fileOf = (vault: Vault, { hash, ref }: { hash: string; ref: string } = photo): string => join(vault.root, vault.assetPath(hash, ref.slice(-3)));
const listed = (vault: Vault): string[] => vault.listAssets().map(({ hash }) => hash);

/** A library whose only design with the photo was deleted, and another design that is still open. */
function afterDeletion(): { vault: Vault; open: string } {
  const vault = openLibrary();
  vault.importPackage(withPhoto);
  const open = vault.createDesign({ name: "Open", width: 1, height: 1 }).id;
  expect(vault.remove("wenu_one")).toMatchObject({ removed: true, assetsDeleted: 2 });
  return { vault, open };
}

const showing = (vault: Vault, id: string, element: Record<string, unknown>) => {
  const { document } = vault.get(id)!;
  return { ...document, pages: [{ ...document.pages[0]!, elements: [element] }] };
};

test("files of a deleted design are out of every list, and go when the library is closed", () => {
  const { vault } = afterDeletion();
  expect([listed(vault), vault.newestAssets(["png"], { limit: 9 }), vault.listFonts(), vault.stats().assets, vault.assetTotals().files]).toEqual([[], [], [], 0, 0]);
  expect([fileOf(vault), fileOf(vault, serif)].map((path) => existsSync(path))).toEqual([true, true]);
  vault.close();
  expect([fileOf(vault), fileOf(vault, serif)].map((path) => existsSync(path))).toEqual([false, false]);
});

test.each<[string, (vault: Vault, open: string) => unknown, { hash: string; ref: string }?]>([
  ["a save", (vault, open) => vault.updateDocument(open, showing(vault, open, { type: "image", src: photo.ref }))],
  ["a copy of unsaved work", (vault, open) => vault.linkNamedAssets(open, JSON.stringify({ src: photo.ref }))],
  ["an import without the file", (vault) => vault.importPackage(packageOf({ id: "wenu_two", elements: [{ type: "image", src: photo.ref }] }))],
  ["the list of a page that was open", (vault, open) => vault.linkAsset(open, photo.hash)],
  ["a copy of unsaved work, by a font's id,", (vault, open) => vault.linkNamedAssets(open, JSON.stringify({ fontFamily: FONT })), serif],
  ["an import, by a font's id,", (vault) => vault.importPackage(packageOf({ id: "wenu_two", elements: [{ type: "textbox", fontFamily: FONT }] })), serif],
])("%s that names a file brings it back, also on a full disk", (_, store, file = photo) => {
  vi.spyOn(console, "warn").mockReturnValue();
  const { vault, open } = afterDeletion();
  // Full until something is deleted.
  let isFull = true;
  const stop = watchWrites((_step, moment, name) => {
    if (name === "rmSync") isFull = false;
    else if (isFull && moment === "before" && name === "writeFileSync") throw Object.assign(new Error("full"), { code: "ENOSPC" });
  });
  const statement = Object.getPrototypeOf(vault.db.prepare("SELECT 1")) as { run(...values: unknown[]): unknown };
  const { run } = statement;
  statement.run = function (...values) {
    if (isFull) throw Object.assign(new Error("full"), { code: "SQLITE_FULL" });
    return run.apply(this, values);
  };
  try {
    store(vault, open);
  } finally {
    statement.run = run;
    stop();
  }
  expect(listed(vault)).toEqual([file.hash]);
  expect(existsSync(fileOf(reopen(vault), file))).toBe(true);
});

test("a font comes back with the text that uses it, and may still not be passed on", () => {
  const { vault, open } = afterDeletion();
  vault.updateDocument(open, showing(vault, open, { type: "textbox", fontFamily: FONT }));
  const again = reopen(vault);
  expect(again.listFonts()).toMatchObject([{ family: FONT, ref: serif.ref, source: "orvane" }]);
  expect(again.protectedFonts(again.get(open)!.document)).toHaveLength(1);
});

test("a deleted picture that is added again is a new one", async () => {
  const { vault, open } = afterDeletion();
  await vault.addAsset(open, Buffer.from("other"), { ext: "png" });
  expect(await vault.addAsset(open, photo.bytes, { ext: "png", source: "upload", name: "Sea.png" })).toMatchObject({ shared: false });
  expect(vault.newestAssets(["png"], { limit: 1 })).toMatchObject([{ hash: photo.hash, name: "Sea.png", source: "upload" }]);
});

test("a full disk costs the files of deleted designs before anything fails", () => {
  const { vault } = afterDeletion();
  const write = vi.fn(() => {
    if (existsSync(fileOf(vault))) throw Object.assign(new Error("full"), { code: "ENOSPC" });
    return "written";
  });
  expect(vault.withRoom(write)).toBe("written");
  write.mockImplementation(() => { throw Object.assign(new Error("full"), { code: "ENOSPC" }); });
  expect(() => vault.withRoom(write)).toThrow("full");
  expect(write).toHaveBeenCalledTimes(3);
});

test("after a crash they go at the next start, but for those that a design or unsaved work names by then", () => {
  const { vault, open } = afterDeletion();
  const [named, unsaved, unused] = [picture("named"), picture("unsaved"), picture("unused")];
  vault.importPackage(packageOf({ files: [named, unsaved, unused] }));
  vault.remove("wenu_one");
  vault.importPackage(packageOf({ id: "wenu_two", elements: [{ type: "textbox", fontFamily: FONT }] }));
  writeFileSync(join(vault.root, "designs", open, "document.json"), JSON.stringify(showing(vault, open, { type: "image", src: named.ref })));
  mkdirSync(join(vault.root, "recovery"));
  writeFileSync(join(vault.root, "recovery", "open.json"), JSON.stringify({ id: open, doc: { src: unsaved.ref } }));
  // By an older version of the app, which knows of nothing kept aside.
  vault.db.prepare("INSERT INTO design_assets VALUES (?, ?)").run(open, photo.hash);
  // As a process that was killed leaves it.
  vault.db.close();
  const next = openLibrary(vault.root);
  expect(listed(next).sort()).toEqual([named, unsaved, serif, photo].map(({ hash }) => hash).sort());
  expect([unused, named, unsaved, serif, photo].map((file) => existsSync(fileOf(next, file)))).toEqual([false, true, true, true, true]);
});

test("while the library's disk is away, nothing is written to where it was, and deleted files wait for the next start", () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const { vault, open } = afterDeletion();
  const { root } = vault;
  renameSync(root, `${root}-away`);
  mkdirSync(root);
  expect(() => vault.remove(open)).toThrow("library's disk");
  vault.close();
  expect(readdirSync(root)).toEqual([]);
  rmdirSync(root);
  renameSync(`${root}-away`, root);
  expect(existsSync(fileOf(openLibrary(root)))).toBe(false);
});

test("a picture that one design lost and another brought back stays for the first one", async () => {
  const vault = openLibrary();
  vault.importPackage(withPhoto);
  vault.removeAsset(photo.hash, { force: true });
  expect(vault.removeAsset(photo.hash).usedBy).toEqual([]);
  const other = vault.createDesign({ width: 1, height: 1 }).id;
  await vault.addAsset(other, photo.bytes, { ext: "png" });
  expect(vault.removeAsset(photo.hash).usedBy).toMatchObject([{ id: "wenu_one" }, { id: other }]);
  expect(vault.readPackageFor("wenu_one")!.assets.has(photo.ref)).toBe(true);
  vault.remove(other);
  expect(reopen(vault).designsUsing(photo.hash)).toMatchObject([{ id: "wenu_one" }]);
});
