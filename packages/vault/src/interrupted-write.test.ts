import { pool } from "@wenucraft/package-io";
import { build } from "esbuild";
import { execFile } from "node:child_process";
import { cpSync, mkdirSync, readdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { promisify } from "node:util";
import { afterEach, expect, test, vi } from "vitest";
import { openLibrary, packageOf, picture, temporaryFolder } from "../tests/library";
import { watchWrites } from "../tests/write-steps";
import type { Alongside } from "./designs";
import type { Vault } from "./vault";

afterEach(() => vi.restoreAllMocks());

const run = promisify(execFile);

const before = packageOf({ name: "Before", files: [picture("old")], license: { resale: "forbidden" } });
const after = packageOf({ name: "After", files: [picture("new"), picture("newer")], license: { resale: "unspecified" } });

/** A closed library that holds the design as it was. */
function libraryFolder(): string {
  const vault = openLibrary(join(temporaryFolder(), "library"));
  vault.importPackage(before);
  vault.setTags("wenu_one", ["party"]);
  vault.close();
  return vault.root;
}

/** All that a person could notice of the design, and every file on disk. */
function look(vault: Vault): unknown {
  const pkg = vault.readPackageFor("wenu_one");
  const files = readdirSync(vault.root, { recursive: true, encoding: "utf8" }).filter((name) => !name.startsWith("vault.db"));
  return { pkg: pkg && { ...pkg, assets: [...pkg.assets].sort() }, tags: vault.tagsOf("wenu_one"), found: [vault.count("before"), vault.count("after")], files: files.sort() };
}

test("an import that is killed at any write step leaves the old design whole or the new one whole", async () => {
  const folder = temporaryFolder();
  const script = join(import.meta.dirname, "../.build/killed-import.mjs");
  await build({ entryPoints: [join(import.meta.dirname, "../tests/killed-import.ts")], outfile: script, bundle: true, platform: "node", format: "esm", external: ["better-sqlite3", "adm-zip"] });
  writeFileSync(join(folder, "after.wenu"), after);
  const importInto = (root: string, ...kill: string[]) => run(process.execPath, [script, root, join(folder, "after.wenu"), ...kill]);

  const root = libraryFolder();
  const old = look(openLibrary(copyOf(root)));
  const untouched = copyOf(root);
  const { stdout } = await importInto(untouched);
  const whole = look(openLibrary(untouched));
  expect(whole).not.toEqual(old);

  const steps = Array.from({ length: Number(stdout) }, (_, index) => index + 1);
  const kills = steps.flatMap((step) => ["before", "after"].map((moment) => ({ step, moment, root: copyOf(root) })));
  const results = await pool(kills, 4, async (kill) => {
    await expect(importInto(kill.root, String(kill.step), kill.moment)).rejects.toMatchObject({ signal: "SIGKILL" });
  });
  const outcomes = results.map((result) => {
    if ("error" in result) throw result.error;
    const found = look(openLibrary(result.item.root));
    expect([old, whole], `killed ${result.item.moment} step ${result.item.step}`).toContainEqual(found);
    return JSON.stringify(found) === JSON.stringify(old) ? "old" : "new";
  });
  expect(new Set(outcomes)).toEqual(new Set(["old", "new"]));

  function copyOf(library: string): string {
    const copy = join(temporaryFolder(), "library");
    cpSync(library, copy, { recursive: true });
    return copy;
  }
});

/** As the app moves unsaved work. */
const alongside: Alongside = (files, { from, to }) => {
  files.write(join("recovery", `new-${to}.json`), "unsaved");
  files.remove(join("recovery", `${from}.json`));
};

test.each<[string, (vault: Vault) => unknown]>([
  ["replacing import", (vault) => vault.importPackage(after, { alongside })],
  ["import of a new design", (vault) => vault.importPackage(packageOf({ id: "wenu_two", files: [picture("two")] }))],
  ["save", (vault) => vault.updateDocument("wenu_one", { ...vault.get("wenu_one")!.document, name: "After" })],
  ["rename", (vault) => vault.rename("wenu_one", "After", alongside)],
  ["removal", (vault) => vault.remove("wenu_one")],
])("a %s that meets a full disk changes nothing", (_, change) => {
  vi.spyOn(console, "warn").mockReturnValue();
  const vault = openLibrary(libraryFolder());
  mkdirSync(join(vault.root, "recovery"));
  writeFileSync(join(vault.root, "recovery", "wenu_one.json"), "unsaved");
  const old = look(vault);
  let failAt = 0;
  let isDone = false;
  while (!isDone) {
    failAt += 1;
    const stop = watchWrites((step, moment) => {
      if (step === failAt && moment === "before") throw new Error("no space left on device");
    });
    try {
      change(vault);
      isDone = true;
    } catch (error) {
      expect(error).toEqual(new Error("no space left on device"));
    } finally {
      stop();
    }
    if (!isDone) expect(look(vault), `failed at step ${failAt}`).toEqual(old);
  }
  expect(failAt).toBeGreaterThan(1);
  expect(look(vault)).not.toEqual(old);
});
