import { existsSync, mkdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { describe, expect, test } from "vitest";
import { font, openLibrary, packageOf, picture, reopen } from "../tests/library";
import type { Vault } from "./vault";

const bytes = (text: string): Buffer => Buffer.from(text);
const newDesign = (vault: Vault, name?: string): string => vault.createDesign({ name, width: 1, height: 1 }).id;

test("a file is stored once, under one extension, whoever adds it", async () => {
  const vault = openLibrary();
  const [a, b] = [newDesign(vault), newDesign(vault)];
  const { ref, hash } = picture("photo");
  expect(await vault.addAsset(a, bytes("photo"), { ext: ".PNG" })).toEqual({ hash, ref, shared: false, bytes: 5 });
  expect(await vault.addAsset(b, bytes("photo"), { ext: "jpeg", source: "upload", name: "Sea.jpg" })).toEqual({ hash, ref, shared: true, bytes: 5 });
  expect(vault.listAssets()).toMatchObject([{ hash, ext: "png", source: "upload", name: "Sea.jpg", usedBy: 2 }]);
  await vault.addAsset(b, bytes("photo"), { ext: "png", source: "upload", name: "Other.jpg" });
  expect(vault.listAssets()).toMatchObject([{ name: "Sea.jpg" }]);

  const odd = await vault.addAsset(a, bytes("odd"), { ext: "../../x", source: "sprite" });
  expect(vault.resolve(odd.ref)).toBe(join(vault.root, "assets", odd.hash.slice(0, 2), `${odd.hash}.x`));
  expect((await vault.addAsset(a, bytes("none"), { ext: "." })).ref).toMatch(/\.bin$/);
  await expect(vault.addAsset("nobody", bytes("lost"), { ext: "png" })).rejects.toThrow();
  expect(existsSync(join(vault.root, vault.assetPath(picture("lost").hash, "png")))).toBe(false);
});

test("a file that has vanished from disk is written when it is added again", async () => {
  const vault = openLibrary();
  const id = newDesign(vault);
  const { ref } = await vault.addAsset(id, bytes("photo"), { ext: "png" });
  rmSync(vault.resolve(ref)!);
  expect((await vault.addAsset(id, bytes("photo"), { ext: "png" })).shared).toBe(false);
  expect(existsSync(vault.resolve(ref)!)).toBe(true);
});

test("references lead to files by their digest alone", () => {
  const vault = openLibrary();
  const { hash, ref } = picture("photo");
  vault.importPackage(packageOf({ files: [picture("photo"), font("serif")] }));
  const path = join(vault.root, "assets", hash.slice(0, 2), `${hash}.png`);
  expect([`wenu://vault/assets/ab/${hash}.gif`, ref, "https://shop.test/a.png", `${"0".repeat(64)}.png`].map((text) => vault.resolve(text))).toEqual([path, path, null, null]);
  expect([vault.packageRefFor(font("serif").hash), vault.packageRefFor("0")]).toEqual([font("serif").ref, null]);
});

describe("removing files", () => {
  test("asks first when designs use them", async () => {
    const vault = openLibrary();
    const [b, a] = [newDesign(vault, "b"), newDesign(vault, "a")];
    const { hash, ref } = await vault.addAsset(a, bytes("photo"), { ext: "png" });
    expect([vault.linkAsset(b, hash), vault.linkAsset("nobody", hash), vault.linkAsset(a, "0")]).toEqual([ref, null, null]);
    const path = vault.resolve(ref)!;
    expect(vault.designNames(["0", hash])).toEqual([[], ["a", "b"]]);
    expect(vault.removeAsset(hash)).toEqual({ removed: false, usedBy: [{ id: a, name: "a" }, { id: b, name: "b" }], bytesFreed: 0 });
    expect(vault.removeAsset(hash, { force: true })).toEqual({ removed: true, usedBy: [], bytesFreed: 5 });
    expect([existsSync(path), vault.resolve(ref), vault.designsUsing(hash)]).toEqual([false, null, []]);
    expect(vault.removeAsset(hash)).toEqual({ removed: false, usedBy: [], bytesFreed: 0 });
  });

  test("reclaims only what nothing uses", async () => {
    const vault = openLibrary();
    const [kept, gone] = [newDesign(vault), newDesign(vault)];
    const used = await vault.addAsset(kept, bytes("used"), { ext: "png" });
    const uploaded = await vault.addFont(bytes("font"), "ttf");
    const small = await vault.addAsset(gone, bytes("s"), { ext: "png" });
    const large = await vault.addAsset(gone, bytes("large"), { ext: "png" });
    vault.updateDocument(gone, vault.get(gone)!.document);
    expect(vault.newestAssets(["png", "ttf"], { limit: 9 }).map((asset) => asset.hash)).toEqual([large.hash, small.hash, vault.listAssets({ limit: 9 }).find((asset) => asset.kind === "font")!.hash, used.hash]);
    expect(vault.listAssets({ orphansOnly: true }).map((asset) => asset.hash)).toEqual([large.hash, small.hash]);
    const paths = [small.ref, large.ref].map((ref) => vault.resolve(ref)!);
    expect(vault.reclaimOrphans()).toEqual({ deleted: 2, bytesFreed: 6 });
    const next = reopen(vault);
    expect([...paths.map((path) => existsSync(path)), existsSync(next.resolve(used.ref)!), existsSync(next.resolve(uploaded.ref)!)]).toEqual([false, false, true, true]);
  });
});

test("a name belongs to the file and can be taken away", async () => {
  const vault = openLibrary();
  const { hash } = await vault.addAsset(newDesign(vault), bytes("photo"), { ext: "png" });
  const nameNow = (): string | null | undefined => vault.listAssets()[0]?.name;
  expect([vault.renameAsset(hash, "n".repeat(150)), nameNow()]).toEqual([true, "n".repeat(120)]);
  expect([vault.renameAsset(hash, "  "), nameNow()]).toEqual([true, null]);
  expect(vault.renameAsset("0", "x")).toBe(false);
});

test("starting up releases only files that neither the design nor its unsaved work names", async () => {
  const vault = openLibrary();
  const id = newDesign(vault);
  const [lost, broken, empty] = [newDesign(vault), newDesign(vault), newDesign(vault)];
  const added = await Promise.all(["named", "unsaved", "stale"].map((text) => vault.addAsset(id, bytes(text), { ext: "png" })));
  for (const design of [lost, broken, empty]) await vault.addAsset(design, bytes(design), { ext: "png" });
  const [named, unsaved, stale] = added;
  const document = join(vault.root, "designs", id, "document.json");
  writeFileSync(document, JSON.stringify({ ...vault.get(id)!.document, note: named!.ref }));
  rmSync(join(vault.root, "designs", lost, "document.json"));
  writeFileSync(join(vault.root, "designs", broken, "document.json"), '{"name":"Ca');
  writeFileSync(join(vault.root, "designs", empty, "document.json"), "null");
  mkdirSync(join(vault.root, "recovery"));
  writeFileSync(join(vault.root, "recovery", "any-name.json"), JSON.stringify({ id, doc: { src: unsaved!.ref } }));
  writeFileSync(join(vault.root, "recovery", "other.json"), JSON.stringify({ id: "other", doc: { src: stale!.ref } }));
  writeFileSync(join(vault.root, "recovery", "damaged.json"), "{");

  expect(reopen(vault).pruneAssetLinks()).toEqual({ designs: 4, unlinked: 1 });
});

test("a copy of unsaved work keeps the files it names", async () => {
  const vault = openLibrary();
  const [owner, editing] = [newDesign(vault), newDesign(vault)];
  const { hash, ref } = await vault.addAsset(owner, bytes("pasted"), { ext: "png" });
  vault.linkNamedAssets(editing, JSON.stringify({ src: ref, other: "f".repeat(64) }));
  vault.linkNamedAssets("nobody", ref);
  expect(vault.designsUsing(hash).map((design) => design.id).sort()).toEqual([owner, editing].sort());
});

test("a list of one kind is as long as it may be, however many other files came later; sums count every file", async () => {
  const vault = openLibrary();
  const id = newDesign(vault);
  const song = await vault.addAsset(id, bytes("song"), { ext: "MP3", source: "upload" });
  for (const text of ["a", "b", "c"]) await vault.addAsset(id, bytes(text), { ext: "png" });
  await vault.addAsset(id, bytes("sheet"), { ext: "png", source: "sprite" });
  vault.linkAsset(newDesign(vault), song.hash);
  expect(vault.newestAssets(["mp3"], { limit: 1 }).map(({ hash }) => hash)).toEqual([song.hash]);
  expect(vault.newestAssets(["png"], { limit: 9 })).toHaveLength(3);
  expect(vault.assetTotals()).toEqual({ files: 5, bytes: 12, uses: 6, saved: 4 });
});
