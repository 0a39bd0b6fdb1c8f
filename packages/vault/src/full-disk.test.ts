import { existsSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { openLibrary, packageOf, picture } from "../tests/library";
import { watchWrites } from "../tests/write-steps";
import type { Vault } from "./vault";

const photo = picture("photo");

test.each<[string, (vault: Vault) => unknown, unknown]>([
  ["a design is deleted", (vault) => vault.remove("wenu_one"), { removed: true }],
  ["a picture is deleted", (vault) => vault.removeAsset(photo.hash, { force: true }), { removed: true }],
  ["a library opens", (vault) => openLibrary(vault.root).list(), [{ name: "One" }]],
])("%s on a full disk", (_, work, answer) => {
  vi.spyOn(console, "warn").mockReturnValue();
  const vault = openLibrary();
  vault.importPackage(packageOf({ files: [photo] }));
  const before = readdirSync(vault.root);
  // The only room there is belongs to the library itself.
  const stop = watchWrites((_step, moment, name) => {
    const isFull = before.every((file) => existsSync(join(vault.root, file)));
    if (isFull && moment === "before" && name !== "rmSync") throw Object.assign(new Error("full"), { code: "ENOSPC" });
  });
  try {
    expect(work(vault)).toMatchObject(answer as object);
  } finally {
    stop();
  }
  expect(readdirSync(vault.root)).toEqual(before);
});
