/*
 * Checks `temporaryFolder` against real folders in the system's temporary place: which leftovers
 * it removes, that a refused removal doesn't stop it, and how long its path may get. Each test
 * deletes the folders it still has at its end.
 */
import { spawnSync } from "node:child_process";
import fs, { existsSync, mkdirSync, rmSync } from "node:fs";
import { syncBuiltinESMExports } from "node:module";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { temporaryFolder } from "./temporary-folder";

test("what a killed process left behind goes at the next start, and nothing else", () => {
  const name = `shelltest${process.pid}`;
  // `spawnSync` returns once the child has ended, so this pid belongs to no running process.
  const { pid: ended } = spawnSync("true");
  // Only the first fits in full: process 1 is running, `-notes` holds no pid, and the `x` makes
  // another name.
  const [left, ...others] = [`${name}-${ended}-aaaaaa`, `${name}-1-aaaaaa`, `${name}-notes`, `${name}x-${ended}-aaaaaa`].map((entry) => join(tmpdir(), entry));
  for (const folder of [left!, ...others]) mkdirSync(folder);
  const own = temporaryFolder(name);
  expect([left!, ...others, own].map((folder) => existsSync(folder))).toEqual([false, true, true, true, true]);
  for (const folder of [...others, own]) rmSync(folder, { recursive: true });
});

test("what belongs to another account stays, and keeps nobody from starting", () => {
  const name = `shelltest${process.pid}`;
  const left = join(tmpdir(), `${name}-${spawnSync("true").pid}-aaaaaa`);
  mkdirSync(left);
  const refused = vi.spyOn(fs, "rmSync").mockImplementation(() => { throw Object.assign(new Error("EACCES: permission denied, scandir"), { code: "EACCES" }); });
  // Carries the spy over to the named import of `rmSync` that `temporaryFolder` calls; the second
  // call below brings the real one back for the cleanup.
  syncBuiltinESMExports();
  const own = temporaryFolder(name);
  refused.mockRestore();
  syncBuiltinESMExports();
  expect([left, own].map((folder) => existsSync(folder))).toEqual([true, true]);
  for (const folder of [left, own]) rmSync(folder, { recursive: true });
});

test("a long path leaves room for the browser's socket", () => {
  vi.stubEnv("TMPDIR", join(tmpdir(), "a-folder-with-a-very-long-name-in-which-nothing-fits"));
  const own = temporaryFolder("shelltest");
  expect(own.length).toBeLessThanOrEqual(60);
  rmSync(own, { recursive: true });
  vi.unstubAllEnvs();
});
