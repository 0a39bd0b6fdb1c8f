import { mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { writeWhole } from "./write-whole";

test("a write that fails leaves the file as it was, and nothing beside it", () => {
  const folder = mkdtempSync(join(tmpdir(), "wenu-whole-"));
  const file = join(folder, "new/profile.json");
  writeWhole(file, "Nora");
  // No text: fails as a full disk does, on the way.
  expect(() => writeWhole(file, {} as string)).toThrow();
  expect([readFileSync(file, "utf8"), readdirSync(join(folder, "new"))]).toEqual(["Nora", ["profile.json"]]);
  rmSync(folder, { recursive: true });
});

test("a link that waits in the place of the unfinished file costs nothing", () => {
  const folder = mkdtempSync(join(tmpdir(), "wenu-whole-"));
  const [file, letter] = [join(folder, "profile.json"), join(folder, "letter.txt")];
  writeFileSync(letter, "Dear Ana");
  symlinkSync(letter, `${file}.tmp`);
  writeWhole(file, "Nora");
  expect([file, letter].map((path) => readFileSync(path, "utf8"))).toEqual(["Nora", "Dear Ana"]);
  rmSync(folder, { recursive: true });
});
