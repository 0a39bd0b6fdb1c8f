/*
 * Checks how the library's font list follows the designs that carry fonts: adding, saving,
 * removing, protecting, and rebuilding the list. Each test opens a library of its own and fills it
 * with small made-up packages. Some empty the `fonts` table by hand, to force the paths that
 * depend on the stored documents alone.
 */
import { readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, expect, test, vi } from "vitest";
import { font, openLibrary, packageOf, reopen } from "../tests/library";

afterEach(() => vi.restoreAllMocks());

/**
 * Has the shape of the ids that `addFont` makes: 12 random bytes written as 24 hexadecimal digits.
 */
const A = `zunFont${"a".repeat(24)}`;
const B = `zunFont${"b".repeat(24)}`;
const serif = font("serif");
const bought = { manifest: { origin: { source: "orvane" } }, files: [serif], fonts: { [A]: serif.ref } };
const textIn = (family: string) => [{ type: "textbox", fontFamily: `'${family}', Arial` }];

test("a font file of the user's is added once, under its own name", async () => {
  const vault = openLibrary();
  const file = readFileSync("apps/desktop/fixtures/fonts/Roboto-Regular-6.ttf");
  const added = await vault.addFont(file, ".TTF", "file name");
  expect(added).toMatchObject({ name: "Roboto Regular", shared: false, ref: expect.stringMatching(/^assets\/fonts\/[0-9a-f]{64}\.ttf$/) });
  expect(added.family).toMatch(/^zunFont[0-9a-f]{24}$/);
  // The file is recognized by its digest, so the second call answers the first id and name.
  expect(await vault.addFont(file, "ttf")).toEqual({ ...added, shared: true });

  // These bytes hold no font name, so the fallback counts: the one given here, and the default
  // "Font" below.
  await vault.addFont(Buffer.from("x"), "", "arial");
  await vault.addFont(Buffer.from("y"), "otf");
  // Sorted without regard to case; a plain comparison would put "Font" before "arial".
  expect(vault.listFonts().map((row) => [row.name, row.source, row.usedBy])).toEqual([["arial", "upload", 0], ["Font", "upload", 0], ["Roboto Regular", "upload", 0]]);
});

test("a saved design carries every font that its text uses, and keeps them", () => {
  const vault = openLibrary();
  vault.importPackage(packageOf({ id: "owner", files: [serif], fonts: { [A]: serif.ref } }));
  const { id, document } = vault.createDesign({ width: 1, height: 1 });
  vault.updateDocument(id, { ...document, pages: [{ page_num: 1, background: null, elements: [...textIn(A), ...textIn(B)] }] });
  // No file is known for B, so it is left out of the map rather than entered without one.
  expect(vault.get(id)?.document.fonts).toEqual({ [A]: serif.ref });
  // The file outlives its first design because saving has linked it to the second.
  vault.remove("owner");
  expect(vault.listFonts()).toMatchObject([{ family: A, name: A, source: "design", usedBy: 1 }]);
});

test("a font that only documents know is found, as long as one of them does", () => {
  const vault = openLibrary();
  vault.importPackage(packageOf({ id: "first", files: [serif], fonts: { [A]: serif.ref } }));
  // This miss also loads the font maps into memory, so the next import has to be noted there to be
  // found.
  expect(vault.findFontRef(B)).toBeNull();
  vault.importPackage(packageOf({ id: "second", files: [serif], document: { fonts: { [B]: serif.ref } } }));
  // With the list empty, only the documents' own maps can answer.
  vault.db.exec("DELETE FROM fonts");
  expect(vault.findFontRef(B)).toBe(serif.ref);
  vault.remove("second");
  expect([vault.findFontRef(B), vault.findFontRef(A)]).toEqual([null, serif.ref]);
});

test("a bought font is protected until the user adds the same file", async () => {
  const vault = openLibrary();
  vault.importPackage(packageOf(bought));
  const { document } = vault.get("wenu_one")!;
  expect(vault.protectedFonts(document)).toEqual([{ family: A, name: A }]);
  // The same bytes match the bought file, whose entry keeps its id and becomes an upload.
  expect(await vault.addFont(serif.bytes, "ttf")).toMatchObject({ family: A, shared: true });
  expect(vault.protectedFonts(document)).toEqual([]);
  vault.remove("wenu_one");
  expect(vault.listFonts()).toMatchObject([{ family: A, source: "upload", usedBy: 0 }]);
});

test("a bought font that may travel is the shop's again after the next start", () => {
  const vault = openLibrary();
  vault.importPackage(packageOf({ ...bought, license: { fontRedistribution: { [A]: "allowed" } } }));
  expect(vault.listFonts()).toMatchObject([{ source: "design" }]);
  // Reopening marks the font by the origin of the design that links it, whatever its licence
  // allowed.
  expect(reopen(vault).listFonts()).toMatchObject([{ source: "orvane" }]);
});

test("a library without a font list gets one from its designs, whatever is damaged", () => {
  const vault = openLibrary();
  const lost = font("lost");
  vault.importPackage(packageOf({ files: [serif, lost], fonts: { [A]: serif.ref, [B]: lost.ref } }));
  vault.importPackage(packageOf({ id: "damaged" }));
  vault.db.exec("DELETE FROM fonts");
  writeFileSync(join(vault.root, "designs", "damaged", "document.json"), "{");
  rmSync(vault.resolve(lost.ref)!);
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  expect(reopen(vault).listFonts()).toMatchObject([{ family: A, ref: serif.ref }]);
  // The digest is part of the file's path, which the read error quotes.
  expect(warn).toHaveBeenCalledWith(expect.stringContaining(lost.hash));
});
