import { existsSync, readdirSync, readFileSync, renameSync, symlinkSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { describe, expect, test, vi } from "vitest";
import { openLibrary, packageOf, picture, temporaryFolder } from "../tests/library";
import type { Vault } from "./vault";

const photo = picture("photo");
const withPhoto = (vault: Vault): string => vault.importPackage(packageOf({ files: [photo] })).id;
const unused = (vault: Vault): string[] => vault.listAssets({ orphansOnly: true }).map((asset) => asset.hash);

test("a new design has one blank page of the size asked for", () => {
  const vault = openLibrary();
  const { id, document } = vault.createDesign({ name: "  ", width: 0.4, height: 1080.5, print: { width: 5, height: 7, unit: "in" }, video: true });
  expect(id).toMatch(/^wenu_[0-9a-z]+_[0-9a-z]{5}$/);
  expect(document).toEqual({
    name: "Untitled design",
    width: 1,
    height: 1081,
    unit: "px",
    dpi: 300,
    pages: [{ page_num: 1, elements: [], background: "#ffffff", effect: "effect1" }],
    fonts: {},
    print: { width: 5, height: 7, unit: "in" },
    video: true,
  });
  expect(vault.get(id)).toMatchObject({ document, manifest: { id, pageCount: 1, origin: { source: "local" } }, row: { name: "Untitled design", origin_source: "local" } });
  expect(vault.count("untitled")).toBe(1);
});

describe("saving", () => {
  test("stores the document, its words and its page count", () => {
    const vault = openLibrary();
    const { id, document } = vault.createDesign({ name: "Old", width: 10, height: 10 });
    vault.setTags(id, ["party"]);
    const page = { page_num: 2, background: null, elements: [{ text: "Café" }] };
    const { saved, bytes } = vault.updateDocument(id, { ...document, name: "New", pages: [...document.pages, page] });
    const stored = readFileSync(join(vault.root, "designs", id, "document.json"));
    expect([saved, bytes]).toEqual([true, stored.length]);
    expect(vault.get(id)).toMatchObject({ row: { name: "New", page_count: 2, doc_bytes: bytes }, manifest: { name: "Old", pageCount: 2 } });
    expect([vault.count("old"), vault.count("new party cafe")]).toEqual([0, 1]);
    expect(vault.updateDocument("nobody", document)).toEqual({ saved: false, bytes: 0 });
  });

  test("a picture that left the design is unused, and in use again once the document names it", () => {
    const vault = openLibrary();
    const id = withPhoto(vault);
    const { document } = vault.get(id)!;
    const empty = { ...document, pages: [{ ...document.pages[0]!, elements: [] }] };
    vault.updateDocument(id, empty);
    expect(unused(vault)).toEqual([photo.hash]);
    vault.updateDocument(id, document);
    expect(unused(vault)).toEqual([]);

    const other = vault.createDesign({ width: 1, height: 1 });
    vault.updateDocument(other.id, document);
    vault.remove(id);
    expect(vault.resolve(photo.ref)).not.toBeNull();
  });

  test("a design whose manifest is damaged is saved with a whole one", () => {
    const warned = vi.spyOn(console, "warn").mockImplementation(() => {});
    const vault = openLibrary();
    const id = withPhoto(vault);
    const { document } = vault.get(id)!;
    writeFileSync(join(vault.root, "designs", id, "manifest.json"), "{");
    vault.updateDocument(id, { ...document, name: "New" });
    expect(vault.get(id)).toMatchObject({ manifest: { format: "wenu", id, pageCount: 1 }, document: { name: "New" } });
    expect(warned).toHaveBeenCalledOnce();
    warned.mockRestore();
  });
});

test("a copy shares every file and outlives its original", () => {
  const vault = openLibrary();
  const id = withPhoto(vault);
  vault.setTags(id, ["party"]);
  const copy = vault.duplicate(id)!;
  expect(vault.get(copy)).toMatchObject({ row: { name: "One copy", asset_bytes: 5 }, manifest: { id: copy, name: "One copy" }, document: { name: "One copy" } });
  expect(vault.remove(id)).toMatchObject({ assetsKept: 1 });
  expect([...vault.readPackageFor(copy)!.assets.keys()]).toEqual([photo.ref]);
  expect([vault.tagsOf(copy), vault.count("party"), vault.duplicate("nobody")]).toEqual([["party"], 1, null]);
});

test.each([
  ["with everything that lies in its folder", false, []],
  ["leaving what it didn't write, where its folder is kept elsewhere", true, ["document (copy).json"]],
])("a deleted design goes %s", (_, isElsewhere, left) => {
  vi.spyOn(console, "warn").mockReturnValue();
  const vault = openLibrary();
  const id = withPhoto(vault);
  const designs = join(vault.root, "designs");
  writeFileSync(join(designs, id, "document (copy).json"), "{}");
  if (isElsewhere) {
    const elsewhere = join(temporaryFolder(), "designs");
    renameSync(designs, elsewhere);
    symlinkSync(elsewhere, designs);
  }
  vault.remove(id);
  expect(existsSync(join(designs, id)) ? readdirSync(join(designs, id)) : []).toEqual(left);
});

test("a new name reaches the row, the document, the manifest and the search", () => {
  const vault = openLibrary();
  const id = withPhoto(vault);
  expect([vault.rename(id, "  "), vault.rename("nobody", "x"), vault.rename(id, ` ${"n".repeat(300)}`)]).toEqual([false, false, true]);
  const name = "n".repeat(200);
  expect(vault.get(id)).toMatchObject({ row: { name }, manifest: { name }, document: { name } });
  expect([vault.count("one"), vault.count("nnn")]).toEqual([0, 1]);
});

test("tags are cleaned, limited and counted", () => {
  const vault = openLibrary();
  const id = withPhoto(vault);
  const other = vault.duplicate(id)!;
  expect(vault.setTags(id, ["Selftest", "selftest", " demo ", ""])).toEqual(["selftest", "demo"]);
  expect(vault.tagsOf(id)).toEqual(["demo", "selftest"]);
  vault.setTags(other, ["selftest", "art"]);
  expect(vault.allTags()).toEqual([{ tag: "selftest", count: 2 }, { tag: "art", count: 1 }, { tag: "demo", count: 1 }]);
  expect(vault.setTags(other, Array.from({ length: 50 }, (_, index) => `tag${index}`))).toHaveLength(40);
  expect(() => vault.setTags("nobody", ["x"])).toThrow();
  expect(vault.setTags("nobody", [" "])).toEqual([]);
});
