/*
 * Draws covers through generateCovers in real windows, against a library that holds three designs
 * of 1500 by 1000. The tests share that library and run in order, the last one removing a design
 * from it. Each compares the counts of made and failed covers, and some also look at the files on
 * disk.
 */
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import { Vault } from "@wenucraft/vault";
import { afterAll, beforeAll, expect, test } from "vitest";
import { documentOf, label, packageOf } from "../../../tests/designs";
import { type ExportStudio, openStudio } from "../../../tests/exporting";
import { resolveDesign } from "../../page-form/resolve-design";
import { generateCovers } from "./covers";

let studio: ExportStudio;
let vault: Vault;
beforeAll(async () => {
  studio = await openStudio();
  vault = Vault.open(join(studio.folder, "library"));
  for (const id of ["one", "two", "three"]) await vault.importPackage(packageOf(id, documentOf(id, [[label(id)]], { width: 1500, height: 1000 })));
});
afterAll(async () => {
  vault.close();
  await studio.close();
});

/**
 * A test can pass its own resolve, which lets it act in the middle of a run, at the moment a
 * design is looked up.
 */
const draw = (ids: string[], resolve: (id: string) => PageDesign | null = (id) => resolveDesign(vault, id)) => generateCovers({ ...studio, vault, ids, resolve });
const coverOf = (id: string) => join(vault.root, "thumbnails", id, "cover.jpg");

/** Stands in the frame header of a JPEG file. */
function sizeOf(jpeg: Buffer): { width: number; height: number } {
  // Two bytes of marker, two of length and one of precision come before the height, so height
  // stands at +5 and width at +7.
  const frame = jpeg.indexOf("ffc0", 0, "hex");
  return { width: jpeg.readUInt16BE(frame + 7), height: jpeg.readUInt16BE(frame + 5) };
}

test("each design gets its cover, whatever becomes of the others", async () => {
  expect(await draw([])).toEqual({ made: 0, failed: 0 });
  // "gone" was never imported. It stands between two good ids to show that the run goes on after a
  // failure.
  expect(await draw(["one", "gone", "two"])).toEqual({ made: 2, failed: 1 });
  for (const id of ["one", "two"]) {
    expect(join(vault.root, vault.get(id)!.row.cover_path!)).toBe(coverOf(id));
    // 1500 by 1000 becomes 512 wide, and 1000 × 512 / 1500 = 341.3 rounds to 341.
    expect(sizeOf(readFileSync(coverOf(id)))).toEqual({ width: 512, height: 341 });
  }
  expect(studio.shell.windows()).toEqual([]);
});

test("a page that takes its window along costs the other designs nothing", async () => {
  const closing = (id: string) => {
    // This needs a window to be open already when resolve is called.
    if (id === "one") void studio.shell.windows()[0]!.destroy();
    return resolveDesign(vault, id);
  };
  expect(await draw(["one", "two"], closing)).toEqual({ made: 1, failed: 1 });
});

test("a design that is deleted while it is drawn leaves no cover behind", async () => {
  const design = resolveDesign(vault, "three");
  vault.remove("three");
  // The design was resolved before its removal, so drawing can begin though the library no longer
  // has a row for it.
  expect(await draw(["three"], () => design)).toEqual({ made: 0, failed: 1 });
  expect(existsSync(join(vault.root, "thumbnails", "three"))).toBe(false);
});
