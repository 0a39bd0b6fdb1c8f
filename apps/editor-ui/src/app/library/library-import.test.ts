import type { FailedImport, ImportedDesign } from "@wenucraft/bridge";
import { expect, test, vi } from "vitest";
import { pending } from "../session/testing";
import { importNotice } from "./import-notice";
import { openLibrary, row } from "./testing";

const added = (name: string, more: Partial<ImportedDesign> = {}): ImportedDesign => ({
  file: `${name}.wenu`, path: `/${name}.wenu`, ok: true, id: name, name, assetsAdded: 1, assetsShared: 0, bytesSaved: 0, replaced: false, covered: false, ...more,
});
const failed = (name: string): FailedImport => ({ file: `${name}.wenu`, path: `/${name}.wenu`, ok: false, error: "not a package", retryable: true });

test.each([
  [[added("Spring card")], "Imported “Spring card”"],
  [
    [added("A", { bytesSaved: 2.4 * 1024 * 1024 }), added("B"), added("C"), added("D", { missing: ["a font (x)"] }), added("E")],
    "Imported “A”, “B” and 3 more, 2.4MB saved by sharing files — see the note above",
  ],
  [[added("Card", { kept: { id: "copy", name: "Card copy" } })], "Imported “Card”; your changes stay in “Card copy”"],
  [[failed("A")], "Nothing imported — see the note above"],
])("an import is summed up in a line (%#)", (results, notice) => {
  expect(importNotice(results)).toBe(notice);
});

test("an incomplete design is imported again in its own place, and its note goes once it is whole", async () => {
  const lacking = added("Party", { missing: ["photo.png (404)"] });
  const importDesigns = vi.fn(async () => [lacking, failed("B")] as (ImportedDesign | FailedImport)[] | null);
  const { imports } = openLibrary({ importDesigns });
  await imports.importDesigns(["/Party.wenu", "/B.wenu"]);
  expect(imports.issues()).toEqual([failed("B"), lacking]);

  importDesigns.mockResolvedValueOnce([added("Party")]);
  await imports.retry(lacking);
  expect(importDesigns).toHaveBeenLastCalledWith(["/Party.wenu"], { replaceId: "Party" });
  expect(imports.issues()).toEqual([failed("B")]);
});

test("files that fail once the library has been left are named in the status line, with their reasons", async () => {
  const slow = pending<(ImportedDesign | FailedImport)[]>();
  const { imports, status, session, leave } = openLibrary({ importDesigns: () => slow.promise });
  const importing = imports.importDesigns(["/A.wenu", "/B.wenu", "/Party.orvane.json"]);
  // The files are through while the design is still on its way.
  const opening = pending<boolean>();
  session.opened = opening.promise;
  slow.resolve([added("A"), failed("B"), added("Party", { missing: ["photo.png (404)"] })]);
  await slow.promise;
  leave();
  opening.resolve(true);
  await importing;
  expect([status.text(), status.isFailure()]).toEqual(["B.wenu could not be imported: not a package · Party: 1 of its files could not be downloaded — Imported “A”, “Party”", true]);
});

test("designs are listed as an import ends that began before the library was left and opened again", async () => {
  let tell = (_progress: null) => {};
  const { listing } = openLibrary({ onImportProgress: (told) => ((tell = told), () => undefined), listDesigns: async () => [row("A")] });
  tell(null);
  await vi.waitFor(() => expect(listing.designs()).toEqual([row("A")]));
});

test("the buttons wait for the last of two imports; a cancelled dialog leaves everything as it is", async () => {
  const slow = pending<ImportedDesign[] | null>();
  const importDesigns = vi.fn(() => slow.promise);
  const { imports, status } = openLibrary({ importDesigns });
  const first = imports.importDesigns(["/A.wenu"]);
  importDesigns.mockResolvedValueOnce(null);
  await imports.importDesigns();
  expect([imports.importing(), status.text()]).toEqual([true, ""]);
  slow.reject(new Error("the library is closed"));
  await first;
  expect([imports.importing(), status.text()]).toEqual([false, "Import failed: the library is closed"]);
});
