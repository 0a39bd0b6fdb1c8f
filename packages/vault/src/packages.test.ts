import { writePackage } from "@wenucraft/package-io";
import AdmZip from "adm-zip";
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { describe, expect, test, vi } from "vitest";
import { file, font, openLibrary, packageOf, picture, reopen, temporaryFolder, type PackageParts } from "../tests/library";
import type { Vault } from "./vault";

const FONT = `zunFont${"a".repeat(24)}`;
const filesIn = (folder: string): string[] => readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile()).map((entry) => entry.name);

test("a package comes in as a design and goes out as it came", () => {
  const vault = openLibrary();
  const background = picture("background");
  const license = { resale: "forbidden", fontRedistribution: { [FONT]: "allowed" as const } };
  const bytes = packageOf({
    files: [background, font("serif"), { ref: "assets/images/notes.txt", bytes: Buffer.from("no digest") }],
    fonts: { [FONT]: font("serif").ref },
    license,
    manifest: { origin: { source: "orvane", designId: "7" } },
  });
  expect(vault.importPackage(bytes)).toEqual({ id: "wenu_one", name: "One", assetsAdded: 2, assetsShared: 0, bytesWritten: 15, bytesSaved: 0, replaced: false });
  expect(vault.get("wenu_one")?.row).toMatchObject({ name: "One", width: 100, page_count: 1, origin_source: "orvane", asset_bytes: 15, cover_path: null });
  expect(readFileSync(vault.resolve(background.ref)!, "utf8")).toBe("background");
  expect(filesIn(join(vault.root, "assets")).sort()).toEqual([`${background.hash}.png`, `${font("serif").hash}.ttf`].sort());

  const out = vault.readPackageFor("wenu_one")!;
  expect(out.license).toEqual(license);
  expect([...out.assets.keys()].sort()).toEqual([background.ref, font("serif").ref].sort());
  expect(out.document.fonts).toEqual({ [FONT]: font("serif").ref });
});

test("importing a package again replaces the design, writes no file and keeps the tags", () => {
  const vault = openLibrary();
  const bytes = packageOf({ files: [picture("a")], license: { resale: "forbidden" } });
  vault.importPackage(bytes);
  vault.setTags("wenu_one", ["party"]);
  vault.setCover("wenu_one", "cover.jpg");
  expect(vault.importPackage(bytes)).toMatchObject({ assetsAdded: 0, assetsShared: 1, bytesWritten: 0, bytesSaved: 1, replaced: true });
  expect(vault.get("wenu_one")?.row.cover_path).toBeNull();
  expect([vault.tagsOf("wenu_one"), vault.count("party"), vault.count()]).toEqual([["party"], 1, 1]);

  const other = packageOf({ id: "wenu_other", name: "Other" });
  expect(vault.importPackage(other, { id: "wenu_one" })).toMatchObject({ id: "wenu_one", name: "Other", replaced: true });
  expect(vault.get("wenu_one")?.manifest.id).toBe("wenu_other");
  expect(vault.readPackageFor("wenu_one")?.license).toEqual({ resale: "forbidden" });
});

test("a bought design that a friend sends back without its fonts still uses them", () => {
  const vault = openLibrary();
  const elements = [{ type: "textbox", text: "Ana", fontFamily: FONT }];
  vault.importPackage(packageOf({ elements, files: [font("serif")], fonts: { [FONT]: font("serif").ref }, manifest: { origin: { source: "orvane" } } }));
  vault.importPackage(packageOf({ elements }));
  expect(vault.listFonts()).toMatchObject([{ family: FONT, usedBy: 1 }]);
  expect(vault.protectedFonts(vault.readPackageFor("wenu_one")!.document)).toMatchObject([{ family: FONT }]);
});

describe("a design that was worked on since its package came in", () => {
  const packaged = packageOf({ files: [picture("a"), font("serif")], fonts: { [FONT]: font("serif").ref }, license: { resale: "forbidden" } });
  const worked = (name = "One"): Vault => {
    const vault = openLibrary();
    vault.importPackage(packaged);
    vault.setTags("wenu_one", ["party"]);
    const { document } = vault.get("wenu_one")!;
    vault.updateDocument("wenu_one", { ...document, name, pages: [...document.pages, { page_num: 2, elements: [{ type: "textbox", text: "Hours" }], background: null }] });
    return vault;
  };

  test("stays beside it with all that belongs to it; the same package again makes no further copy", () => {
    const vault = worked("Ana");
    const { kept, id } = vault.importPackage(packaged);
    expect([id, kept, vault.list().map(({ name }) => name)]).toEqual(["wenu_one", { id: expect.any(String), name: "Ana copy" }, ["One", "Ana copy"]]);
    expect(vault.get("wenu_one")!.document.pages).toHaveLength(1);
    expect(vault.importPackage(packaged).kept).toBeUndefined();
    vault.remove("wenu_one");
    const copy = reopen(vault).readPackageFor(kept!.id)!;
    expect(copy.document.pages[1]!.elements).toEqual([{ type: "textbox", text: "Hours" }]);
    expect([[...copy.assets.values()].map(String).sort(), copy.license]).toEqual([["a", "serif"], { resale: "forbidden" }]);
  });

  test.each<[string, (vault: Vault) => unknown]>([
    ["holds the same but for fonts", (vault) => {
      const { manifest, document, assets, thumbnails } = vault.readPackageFor("wenu_one")!;
      return vault.importPackage(writePackage({ manifest, document: { ...document, fonts: {} }, assets, thumbnails }));
    }],
    ["puts a damaged one right", (vault) => {
      writeFileSync(join(vault.root, "designs", "wenu_one", "document.json"), "{");
      return vault.importPackage(packaged);
    }],
  ])("is replaced by a package that %s", (_, importAgain) => {
    const vault = worked();
    expect(importAgain(vault)).toMatchObject({ replaced: true, kept: undefined });
    expect(vault.count()).toBe(1);
  });

  test("is still known by that when it came in again from a backup of it, and leaves under the name that it was saved with", () => {
    const vault = worked("Ana");
    const backup = vault.readPackageFor("wenu_one")!;
    expect(backup.manifest.name).toBe("Ana");
    expect(vault.importPackage(writePackage(backup)).kept).toBeUndefined();
    expect(vault.importPackage(packaged).kept).toMatchObject({ name: "Ana copy" });
  });

  test("is known by that whatever the clocks say, and a failed import makes no copy of it", () => {
    vi.useFakeTimers({ toFake: ["Date"], now: new Date("2099-01-01") });
    const vault = openLibrary();
    vault.importPackage(packaged);
    vi.useRealTimers();
    vault.rename("wenu_one", "Mine");
    const damaged = packageOf({ files: [{ ref: picture("b").ref, bytes: Buffer.from("c") }] });
    expect(() => vault.importPackage(damaged)).toThrow("damaged");
    expect(vault.count()).toBe(1);
    expect(vault.importPackage(packaged).kept).toMatchObject({ name: "Mine copy" });
  });

  test("may be a friend's answer: an older package leaves it there as well, and a newer one takes its place", () => {
    const vault = openLibrary();
    // From a computer that is ahead.
    const answer = (text: string, modifiedAt: string) => packageOf({ manifest: { modifiedAt }, elements: [{ type: "textbox", text }] });
    expect(vault.importPackage(answer("First", "2099-01-01")).kept).toBeUndefined();
    expect(vault.importPackage(answer("Second", "2099-01-02")).kept).toBeUndefined();
    const { kept } = vault.importPackage(answer("First", "2099-01-01"));
    expect(vault.get(kept!.id)!.document.pages[0]!.elements).toEqual([{ type: "textbox", text: "Second" }]);
    vault.rename("wenu_one", "One");
    expect([kept!.name, vault.importPackage(answer("Third", "2099-01-03")).kept?.name]).toEqual(["One copy", "One copy 2"]);
  });
});

test("a file that has vanished from disk is written by the next import that brings it", () => {
  const vault = openLibrary();
  const photo = picture("photo");
  vault.importPackage(packageOf({ files: [photo] }));
  rmSync(vault.resolve(photo.ref)!);
  const fake = packageOf({ id: "wenu_two", files: [{ ...photo, bytes: Buffer.from("phony") }] });
  expect(() => vault.importPackage(fake)).toThrow(photo.ref);
  expect(vault.importPackage(packageOf({ id: "wenu_two", files: [photo] }))).toMatchObject({ assetsAdded: 1, bytesWritten: 5 });
  expect(readFileSync(vault.resolve(photo.ref)!, "utf8")).toBe("photo");
});

test("a file that stands in a package twice is stored once", () => {
  const photo = picture("photo");
  const twice = packageOf({ files: [photo, { ...photo, ref: `assets/images/copy/${photo.hash}.jpg` }] });
  expect(openLibrary().importPackage(twice)).toMatchObject({ assetsAdded: 1, assetsShared: 1, bytesWritten: 5, bytesSaved: 5 });
});

test("a design keeps stored files that its package only names, and those of its unsaved work", () => {
  const vault = openLibrary();
  const [named, unsaved] = [picture("named"), picture("unsaved")];
  vault.importPackage(packageOf({ id: "owner", files: [named, unsaved] }));
  vault.importPackage(packageOf());
  mkdirSync(join(vault.root, "recovery"));
  writeFileSync(join(vault.root, "recovery", "one.json"), JSON.stringify({ id: "wenu_one", doc: { src: unsaved.ref } }));
  vault.importPackage(packageOf({ elements: [{ type: "image", src: named.ref }] }));
  expect(vault.remove("owner")).toMatchObject({ assetsDeleted: 0, assetsKept: 2 });
});

describe("a hostile package is refused, and nothing is stored", () => {
  const wrong = { ref: picture("a").ref, bytes: Buffer.from("b") };
  test.each<[string, PackageParts]>([
    ['"../x"', { id: "../x" }],
    ['"a/b"', { id: "a/b" }],
    ['"a\\b"', { id: "a\\b" }],
    ['".."', { id: ".." }],
    ['""', { id: "" }],
    ["cannot be used", { id: "a\0b" }],
    ["cannot be used", { id: "é".repeat(101) }],
    ["the ending of the file", { files: [{ ref: `assets/images/${"a".repeat(64)}.${"x".repeat(200)}`, bytes: Buffer.from("a") }] }],
    [picture("a").ref, { files: [picture("good"), wrong] }],
    ["no pages", { document: { pages: undefined } }],
    ["no pages", { document: { pages: [null as never] } }],
    ["no size", { document: { width: "wide" as never } }],
  ])("%s", (named, parts) => {
    const folder = temporaryFolder();
    const vault = openLibrary(join(folder, "library"));
    const before = filesIn(folder);
    expect(() => vault.importPackage(packageOf(parts))).toThrow(named);
    expect(filesIn(folder)).toEqual(before);
    expect(vault.stats()).toMatchObject({ designs: 0, assets: 0 });
  });

  test("an entry that climbs out of its folder lands in the store under its digest", () => {
    const folder = temporaryFolder();
    const vault = openLibrary(join(folder, "library"));
    const photo = picture("photo");
    const zip = new AdmZip(packageOf({ files: [photo] }));
    const entry = zip.getEntry(photo.ref)!;
    entry.entryName = `assets/../../../${photo.hash}.png`;
    vault.importPackage(zip.toBuffer());
    expect(vault.resolve(photo.ref)).toBe(join(vault.root, "assets", photo.hash.slice(0, 2), `${photo.hash}.png`));
    expect(readdirSync(folder)).toEqual(["library"]);
  });
});

test("a package whose manifest lacks fields is stored with what is there", () => {
  const vault = openLibrary();
  const manifest = { name: undefined, pageCount: undefined, width: "wide" as unknown as number };
  expect(vault.importPackage(packageOf({ manifest })).name).toBeUndefined();
  expect(vault.get("wenu_one")?.row).toMatchObject({ name: "Untitled", page_count: 1, width: null });
});

test("three designs share a font and a picture, which go with the last of them", () => {
  const vault = openLibrary();
  const shared = [picture("background"), font("serif")];
  for (const id of ["a", "b", "c"]) {
    vault.importPackage(packageOf({ id, files: [...shared, picture(id)], fonts: { [FONT]: font("serif").ref } }));
  }
  expect(vault.stats()).toEqual({ designs: 3, assets: 5, assetBytes: 18, dedupSaved: 30 });

  expect(vault.remove("a")).toEqual({ removed: true, assetsDeleted: 1, assetsKept: 2, bytesFreed: 1 });
  expect(vault.remove("b")).toEqual({ removed: true, assetsDeleted: 1, assetsKept: 2, bytesFreed: 1 });
  expect(shared.map(({ ref }) => readFileSync(vault.resolve(ref)!, "utf8"))).toEqual(["background", "serif"]);
  expect(vault.remove("c")).toEqual({ removed: true, assetsDeleted: 3, assetsKept: 0, bytesFreed: 16 });
  expect(vault.remove("c")).toEqual({ removed: false, assetsDeleted: 0, assetsKept: 0, bytesFreed: 0 });
  expect([vault.stats().assets, vault.listFonts(), readdirSync(join(vault.root, "designs"))]).toEqual([0, [], []]);
  expect(reopen(vault).count()).toBe(0);
  expect(filesIn(join(vault.root, "assets"))).toEqual([]);
});

test("a file that counts as lost isn't stored, and isn't found where the library holds it from before", async () => {
  const vault = openLibrary();
  const [hanging, other] = [file("<svg/>", "images", "svg"), file("<svg />", "images", "svg")];
  const { id } = vault.importPackage(packageOf({ id: "older", files: [hanging] }));
  vault.importPackage(packageOf({ files: [picture("a"), hanging, other] }), { lost: [hanging.ref, other.ref] });
  const [shown, ...lost] = vault.get("wenu_one")!.document.pages[0]!.elements.map(({ src }) => vault.resolve(src!));
  expect([shown !== null, lost, vault.stats().assets]).toEqual([true, [null, null], 2]);
  expect(vault.remove(id)).toMatchObject({ assetsDeleted: 1 });
});

test("a photo that was dropped on a design and never saved with it stays out of its package", async () => {
  const vault = openLibrary();
  const { id } = vault.importPackage(packageOf({ files: [picture("shown")] }));
  await vault.addAsset(id, picture("private").bytes, { ext: "png", source: "upload" });
  expect([...vault.readPackageFor(id)!.assets.keys()]).toEqual([picture("shown").ref]);
});

test("a file that two packages give different extensions is found by both exports", () => {
  const vault = openLibrary();
  const photo = picture("photo");
  vault.importPackage(packageOf({ id: "a", files: [photo] }));
  vault.importPackage(packageOf({ id: "b", files: [{ ...photo, ref: photo.ref.replace(".png", ".PNG") }] }));
  const out = vault.readPackageFor("b")!;
  expect(out.document.pages[0]?.elements).toEqual([{ type: "image", src: photo.ref }]);
  expect([...out.assets.keys()]).toEqual([photo.ref]);
});
