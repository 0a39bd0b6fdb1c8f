/*
 * Runs start in a temporary folder and checks the ways it ends before a window is shown. Each run
 * has to answer null, and its exit calls and console errors are compared with what a person should
 * get. Library and settings are pointed into that folder, which is removed after each test.
 */
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Vault } from "@wenucraft/vault";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { start } from "./start";

let folder: string;
let library: string;
let errors: unknown[];

beforeEach(() => {
  errors = [];
  vi.spyOn(console, "log").mockImplementation(() => {});
  vi.spyOn(console, "error").mockImplementation((message) => void errors.push(message));
  folder = mkdtempSync(join(tmpdir(), "wenu-start-"));
  library = join(folder, "library");
  vi.stubEnv("XDG_CONFIG_HOME", join(folder, "settings"));
  mkdirSync(join(folder, "app", "dist"), { recursive: true });
  cpSync(new URL("../assets/icon.png", import.meta.url), join(folder, "app", "assets", "icon.png"));
  writeFileSync(join(folder, "app", "package.json"), JSON.stringify({ name: "@wenucraft/desktop", version: "1.2.3" }));
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

const run = async (...args: string[]) => {
  const exit = vi.fn();
  // The mocked exit leaves the process running, so start returns and its calls can be read: [[1]]
  // means one call, with code 1.
  expect(await start({ folder: join(folder, "app", "dist"), args: [`--vault=${library}`, ...args], exit })).toBeNull();
  return exit.mock.calls;
};

test("a library that can't be opened ends the app with a sentence", async () => {
  const vault = Vault.open(library);
  vault.db.exec("UPDATE meta SET value = '9' WHERE key = 'schema_version'");
  // Closed first, so that start opens the library itself and meets the raised version.
  vault.close();
  expect(await run()).toEqual([[1]]);
  expect(errors).toEqual(["Cannot open vault: vault schema is v9; this build understands up to v1. Update Wenucraft."]);

  rmSync(library, { recursive: true });
  writeFileSync(library, "no folder");
  expect(await run()).toEqual([[1]]);
  // The errors of both runs gather in one list, so the second run's is at index 1.
  expect(errors[1]).toMatch(/^Cannot open vault: EEXIST/);
});

test("without its pages the app ends and lets go of the library", async () => {
  expect(await run()).toEqual([[1]]);
  // A claim left over from the first run would show here as code 0, which start uses for a library
  // in use.
  expect(await run()).toEqual([[1]]);
  expect(errors).toEqual(Array(2).fill("Editor not built. Run: npm run build"));
});

test("without a screen the app says so and ends", async () => {
  const pages = join(folder, "editor-ui", "dist", "browser");
  mkdirSync(pages, { recursive: true });
  // Without this page start would stop earlier, with the "not built" sentence.
  writeFileSync(join(pages, "index.html"), "");
  for (const screen of ["DISPLAY", "WAYLAND_DISPLAY"]) vi.stubEnv(screen, "");
  expect(await run()).toEqual([[1]]);
  expect(errors).toEqual(["There is no screen to open a window on."]);
});
