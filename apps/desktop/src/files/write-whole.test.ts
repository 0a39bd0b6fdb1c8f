import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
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
