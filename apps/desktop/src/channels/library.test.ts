import { Vault } from "@wenucraft/vault";
import { cpSync, mkdirSync, mkdtempSync, readdirSync, renameSync, rmdirSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { documentOf, label, packageOf, PIXEL } from "../../tests/designs";
import { drawingCovers, headlessApp, type HeadlessApp } from "../../tests/headless";
import { drawCoversDue } from "../refresh-cover";

let run: HeadlessApp;
beforeEach(() => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = headlessApp();
});
afterEach(() => {
  run.close();
  vi.restoreAllMocks();
});

test("a person has a name and keeps their id when it changes", async () => {
  expect(await run.request("auth:current")).toBeNull();
  await expect(run.request("auth:signIn", "  ")).rejects.toThrow("A name is required.");
  const first = await run.request("auth:signIn", ` ${"n".repeat(100)}`);
  expect(first).toEqual({ userId: expect.stringMatching(/^local_[0-9a-z]+$/), displayName: "n".repeat(80), provider: "local-profile" });
  expect(await run.request("auth:signIn", "Mia")).toEqual({ ...first, displayName: "Mia" });
  expect(await run.request("auth:signOut")).toBe(true);
  expect(await run.request("auth:signOut")).toBe(true);
  writeFileSync(join(run.vault.root, "profile.json"), "{}");
  expect(await run.request("auth:current")).toBeNull();
});

test("designs are listed in pages, and found by their words", async () => {
  for (let number = 0; number < 61; number++) run.vault.importPackage(packageOf(`d${number}`, documentOf(`Card ${number}`, [[label(number === 7 ? "Happy birthday" : "x")]])));
  const length = async (...args: unknown[]) => (await run.request("vault:list", ...args)).length;
  expect([await length(null, null), await length("", { limit: -5 }), await length("", { limit: 1000 }), await length("", { limit: 2.9, offset: -3 })]).toEqual([60, 1, 61, 2]);
  expect(await run.request("vault:list", "birth")).toMatchObject([{ id: "d7", name: "Card 7", pageCount: 1, snippet: expect.stringContaining("[birthday]"), cover: null }]);
  expect([await run.request("vault:count"), await run.request("vault:count", "card"), await run.request("vault:count", "!?")]).toEqual([61, 61, 0]);
});

test("a cover's address changes when it is drawn anew", async () => {
  run.vault.importPackage(packageOf("a", documentOf("A", [[]])));
  const path = join("thumbnails", "a", "cover.jpg");
  const file = join(run.vault.root, path);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, PIXEL);
  run.vault.setCover("a", path);
  const cover = async () => (await run.request("vault:list"))[0]!.cover;
  expect(await cover()).toMatch(/^wenu:\/\/vault\/thumbnails\/a\/cover\.jpg\?v=\d+$/);
  rmSync(file);
  expect(await cover()).toBe("wenu://vault/thumbnails/a/cover.jpg");
});

test.each([
  [{ width: 20000, height: "20000", dpi: 0, video: "yes", print: { width: 5, height: 7, unit: "pt" } }, { width: 20000, height: 20000, dpi: 300, unit: "px" }],
  [{ name: "Card", width: 10, height: 10, print: { width: "5", height: 7, unit: "in", more: 1 } }, { name: "Card", print: { width: 5, height: 7, unit: "in" } }],
  [{ width: 500, height: 207, print: { width: 2700, height: 1119, unit: "px" } }, { width: 500, print: { width: 2700, height: 1119, unit: "px" } }],
])("a design is created from %j", async (options, expected) => {
  const { id } = await run.request("design:create", options);
  const { document } = run.vault.get(id)!;
  expect(document).toMatchObject(expected);
  expect(document.video).toBeUndefined();
  expect("print" in expected || document.print === undefined).toBe(true);
});

test.each([
  [undefined, "A width and height are required."],
  [{ width: "wide", height: 10 }, "A width and height are required."],
  [{ width: 20001, height: 10 }, "Maximum canvas is 20000 × 20000 pixels."],
])("no design is created from %j", async (options, message) => {
  await expect(run.request("design:create", options)).rejects.toThrow(message);
});

test("nothing is deleted unless the person says so", async () => {
  run.vault.importPackage(packageOf("a", documentOf("A", [[]])));
  await run.request("asset:add-bytes", "a", PIXEL, "png");
  run.will.answer = [0, 1, 0, 1];
  expect(await run.request("design:delete", "a")).toEqual({ removed: false });
  expect(run.asked.questions[0]).toMatchObject({ message: "Delete “A”?", buttons: ["Cancel", "Delete"], defaultButton: 0, cancelButton: 0 });
  // What a design still uses is no question at all.
  expect(await run.request("assets:reclaim")).toEqual({ deleted: 0, bytesFreed: 0 });
  expect(run.asked.questions).toHaveLength(1);

  await run.request("vault:save", "a", await run.request("vault:open", "a"));
  expect(await run.request("assets:reclaim")).toEqual({ deleted: 1, bytesFreed: PIXEL.length });
  expect(run.asked.questions[1]).toMatchObject({ message: "Delete 1 unused file(s)?", detail: expect.stringMatching(/^Frees 0\.0MB\. /) });
  expect(await run.request("design:delete", "a")).toEqual({ removed: false });
  expect(await run.request("design:delete", "a")).toMatchObject({ removed: true });
  await expect(run.request("design:delete", "a")).rejects.toThrow("design not found");
  await expect(run.request("design:duplicate", "a")).rejects.toThrow("design not found");
});

test("a design whose files are damaged says so, and can be deleted, restored from kept work and replaced", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const file = (name: string) => join(run.vault.root, "designs/wenu_card", name);
  run.vault.importPackage(packageOf("wenu_card", documentOf("Card", [[]])));
  for (const damaged of ["null", "{"]) {
    writeFileSync(file("manifest.json"), damaged);
    expect(run.vault.get("wenu_card")).toMatchObject({ manifest: { name: "Card", origin: { source: "local" } } });
  }

  await run.request("recovery:write", "wenu_card", { ...(await run.request("vault:open", "wenu_card")), name: "Kept" });
  for (const damaged of ["null", "{}", '{"name":"Ca']) {
    writeFileSync(file("document.json"), damaged);
    await expect(run.request("vault:open", "wenu_card")).rejects.toThrow(/^The file of “Card” in the library is damaged or missing\. Import/);
  }
  expect(await run.request("recovery:list")).toHaveLength(1);
  run.app.seams.forcedRecoverChoice = "restore";
  const kept = (await run.request("recovery:offer", "wenu_card"))!;
  expect(kept.name).toBe("Kept");
  await run.request("vault:save", "wenu_card", kept);
  expect(await run.request("vault:open", "wenu_card")).toMatchObject({ name: "Kept" });

  rmSync(file("document.json"));
  writeFileSync(join(run.folder, "card.wenu"), packageOf("wenu_card", documentOf("Again", [[]])));
  expect(await run.request("design:import", [join(run.folder, "card.wenu")], { replaceId: "wenu_card" })).toMatchObject([{ ok: true, replaced: true }]);
  rmSync(join(run.vault.root, "designs/wenu_card"), { recursive: true });
  run.will.answer = [1];
  expect(await run.request("design:delete", "wenu_card")).toMatchObject({ removed: true });
});

test("while the library's disk is away, people are told so, nothing is written to where it was, and a save goes through once it is back", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const { root } = run.vault;
  run.vault.importPackage(packageOf("a", documentOf("A", [[]])));
  const page = { ...(await run.request("vault:open", "a")), name: "Changed" };
  renameSync(root, `${root}-away`);
  mkdirSync(root);
  run.will.answer = [1];
  for (const [channel, ...args] of [
    ["vault:save", "a", page], ["vault:open", "a"], ["design:export", "a"], ["design:rename", "a", "B"], ["design:duplicate", "a"], ["design:delete", "a"],
    ["asset:add-bytes", "a", PIXEL, "png"], ["auth:signIn", "Mia"],
  ] as const) {
    await expect(run.request(channel, ...args), channel).rejects.toThrow("Connect the library's disk again.");
  }
  // A cover may be half drawn when the disk goes.
  expect(() => run.vault.thumbnailDir("a")).toThrow("library's disk");
  expect(readdirSync(root)).toEqual([]);

  rmdirSync(root);
  // To the system, it is another one.
  const disk = mkdtempSync("/dev/shm/wenu-disk-");
  onTestFinished(() => rmSync(disk, { recursive: true }));
  symlinkSync(disk, root);
  // A backup that is still being copied there is no new library.
  writeFileSync(join(disk, "vault.db"), "");
  await run.request("recovery:list");
  expect(readdirSync(disk)).toEqual(["vault.db"]);
  cpSync(`${root}-away`, disk, { recursive: true });
  await run.request("vault:save", "a", page);
  run.vault.close();
  const again = Vault.open(disk);
  expect(again.row("a")).toMatchObject({ name: "Changed" });
  again.close();
});

test("covers that the last run didn't come to are drawn at the next start, then those that failed", async () => {
  for (const id of ["broken", "waiting", "gone"]) {
    run.vault.importPackage(packageOf(id, documentOf(id, [[]])));
    run.vault.noteCoverDue(id, true);
  }
  run.vault.remove("gone");
  const drawn: string[] = [];
  const start = async () => {
    drawCoversDue(run.app);
    await vi.waitFor(() => expect(run.app.covers.isDrawing).toBe(false));
  };
  run.app.exporters.generateCovers = async (job) => {
    drawn.push(...job.ids);
    return drawingCovers(["broken", "gone"])(job);
  };
  await start();
  expect([drawn.splice(0), run.vault.coversDue()]).toEqual([["broken", "waiting", "gone"], ["broken"]]);
  run.vault.noteCoverDue("waiting", true);
  run.vault.noteCoverDue("broken", true);
  await start();
  expect(drawn).toEqual(["waiting", "broken"]);
});
