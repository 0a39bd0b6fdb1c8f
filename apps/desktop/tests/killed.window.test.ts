import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { Vault } from "@wenucraft/vault";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { inPage } from "../src/page-driver/page-tools";
import { startApp } from "./app";
import { documentOf, label, packageOf } from "./designs";
import { open } from "./editor";

let folder: string;
beforeEach(() => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  folder = mkdtempSync(join(tmpdir(), "wenu-killed-"));
});
afterEach(() => {
  rmSync(folder, { recursive: true, force: true });
  vi.restoreAllMocks();
});

/** Runs in the page of the app that is killed. */
const EDIT = `
  document.querySelector('header button[title="Add an ellipse"]').click(),
  new Promise((done) => setTimeout(done, 6000)).then(() => console.log("six seconds")).then(() => new Promise(() => {}))
`;

/** The app as a process of its own, killed after six seconds of unsaved work. */
async function editAndKill(library: string): Promise<void> {
  const script = join(folder, "edit.js");
  writeFileSync(script, EDIT);
  const app = spawn(process.execPath, [fileURLToPath(new URL("../dist/main.js", import.meta.url)), `--vault=${library}`, "--probe", `--probe-file=${script}`], {
    env: { ...process.env, XDG_CONFIG_HOME: join(folder, "settings"), TMPDIR: folder },
    stdio: ["ignore", "pipe", "inherit"],
  });
  let told = "";
  for await (const line of app.stdout) {
    told += line;
    if (told.includes("six seconds")) break;
  }
  app.kill("SIGKILL");
  await once(app, "exit");
  expect(told).toContain("six seconds");
  // No browser outlives its app.
  await vi.waitFor(() => expect(execFileSync("ps", ["-eo", "args="], { encoding: "utf8" })).not.toContain(`--user-data-dir=${folder}`), 5000);
}

test("work of a killed app is offered back; giving it up then leaves the stored design to the byte", async () => {
  const library = join(folder, "library");
  const vault = Vault.open(library);
  vault.importPackage(packageOf("wenu_card", documentOf("Card", [[label("Ana")]])));
  vault.close();
  const stored = () => readFileSync(join(library, "designs/wenu_card/document.json"), "utf8");
  const before = stored();
  await editAndKill(library);

  const run = await startApp({ library });
  try {
    Object.assign(run.app.seams, { forcedRecoverChoice: "restore", forcedUnsavedChoice: "discard" });
    const page = inPage(run.window);
    await open(page, "Card");
    expect(await page(({ canvas, find }) => [canvas().getObjects().map(({ type }) => type), find("header .save")!.textContent])).toEqual([["textbox", "ellipse"], "Save"]);

    await page(async ({ find, until }) => {
      find("header .back")!.click();
      await until(() => find("wenu-library .grid li"));
    });
    expect(stored()).toBe(before);
    expect(await run.page("wenu.listRecovery()")).toEqual([]);
  } finally {
    await run.stop();
  }
});
