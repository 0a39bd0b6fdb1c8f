import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, renameSync, rmSync, rmdirSync, symlinkSync, truncateSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { documentOf, FONT_ID, image, packageOf, picture, pictureRef } from "../../tests/designs";
import { headlessApp, type HeadlessApp } from "../../tests/headless";
import { readRecovery, recoveryFile } from "./recovery-files";

let run: HeadlessApp;
beforeEach(() => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = headlessApp();
  run.vault.importPackage(packageOf("wenu_card", documentOf("Card", [[]])));
});
afterEach(() => {
  run.close();
  vi.restoreAllMocks();
});

async function leaveUnsaved(id = "wenu_card", name = "Card, edited"): Promise<void> {
  const page = await run.request("vault:open", id);
  expect(await run.request("recovery:write", id, { ...page, name })).toBe(true);
}
const stamp = (id: string, savedAt: string) => writeFileSync(recoveryFile(run.vault, id), JSON.stringify({ ...readRecovery(run.vault, id), savedAt }));

test("unsaved work is listed, offered, restored as a page's design, and gone after a discard", async () => {
  await leaveUnsaved();
  expect(await run.request("recovery:list")).toEqual([{ id: "wenu_card", name: "Card", savedAt: expect.any(String) }]);
  run.will.answer = [0];
  expect(await run.request("recovery:offer", "wenu_card")).toMatchObject({ id: "wenu_card", name: "Card, edited", fontUrls: {} });
  expect(run.asked.questions[0]).toMatchObject({ message: "Restore unsaved changes?", buttons: ["Restore", "Discard"], defaultButton: 0, cancelButton: 1 });
  expect(existsSync(recoveryFile(run.vault, "wenu_card"))).toBe(true);

  run.app.seams.forcedRecoverChoice = "discard";
  expect(await run.request("recovery:offer", "wenu_card")).toBeNull();
  expect(await run.request("recovery:list")).toEqual([]);
  expect(await run.request("recovery:clear", "wenu_card")).toBe(true);
});

test.each([
  ["recovery:offer", { name: "Card, edited" }],
  ["design:export", { path: expect.any(String) }],
] as const)("what %s has asked is done though the disk was pulled out and put back meanwhile", async (channel, answer) => {
  run.vault.importPackage(packageOf("wenu_card", documentOf("Card", [[]], { fonts: { [FONT_ID]: "" } })));
  await leaveUnsaved();
  const { root } = run.vault;
  const disk = mkdtempSync("/dev/shm/wenu-disk-");
  onTestFinished(() => rmSync(disk, { recursive: true }));
  const putBack = <Answer>(given: Answer) => async () => {
    run.vault.db.pragma("wal_checkpoint(TRUNCATE)");
    cpSync(root, disk, { recursive: true });
    renameSync(root, `${root}-away`);
    symlinkSync(disk, root);
    truncateSync(join(`${root}-away`, "vault.db"));
    run.vault.db.pragma("shrink_memory");
    return given;
  };
  run.app.mainWindow!.messageBox = putBack(0);
  run.app.shell.dialogs.save = putBack(join(run.folder, "card.wenu"));
  expect(await run.request(channel, "wenu_card")).toMatchObject(answer);
});

test("a copy is written also where the database is damaged, and never while the disk is away", async () => {
  const bytes = picture(1);
  const stored = documentOf("Photo", [[image(pictureRef(bytes))]]);
  const { id } = run.vault.importPackage(packageOf("wenu_photo", stored, { [pictureRef(bytes)]: bytes }));
  const page = await run.request("vault:open", id);
  const { root } = run.vault;
  renameSync(root, `${root}-away`);
  mkdirSync(root);
  await expect(run.request("recovery:write", id, page)).rejects.toThrow();
  expect(readdirSync(root)).toEqual([]);

  rmdirSync(root);
  renameSync(`${root}-away`, root);
  truncateSync(join(root, "vault.db"));
  run.vault.db.pragma("shrink_memory");
  await expect(run.request("vault:save", id, page)).rejects.toThrow();
  // A save that the disk cut off may have put it aside.
  rmSync(join(root, "designs", id, "manifest.json"));
  expect(await run.request("recovery:write", id, { ...page, name: "Kept" })).toBe(true);
  expect(readRecovery(run.vault, id)!.doc).toMatchObject({ ...stored, name: "Kept" });
});

test("a question that nobody answered discards nothing", async () => {
  await leaveUnsaved();
  await expect(run.request("recovery:offer", "wenu_card")).rejects.toThrow("Nobody answers");
  run.app.mainWindow = null;
  await expect(run.request("recovery:offer", "wenu_card")).rejects.toThrow("The window has closed.");
  expect(await run.request("recovery:list")).toHaveLength(1);
});

test("a save makes older copies worthless; a copy kept after it counts, whatever the clock says", async () => {
  await leaveUnsaved();
  const { modifiedAt } = run.vault.get("wenu_card")!.manifest;
  stamp("wenu_card", modifiedAt);
  expect(await run.request("recovery:offer", "wenu_card")).toBeNull();
  expect(existsSync(recoveryFile(run.vault, "wenu_card"))).toBe(false);

  await run.request("vault:save", "wenu_card", await run.request("vault:open", "wenu_card"));
  vi.useFakeTimers({ now: new Date("2001-01-01"), toFake: ["Date"] });
  await leaveUnsaved();
  vi.useRealTimers();
  expect(await run.request("recovery:list")).toHaveLength(1);
});

test("a renamed design keeps its unsaved work, under the new name", async () => {
  await leaveUnsaved();
  expect(await run.request("design:rename", "wenu_card", "  New name ")).toBe(true);
  expect(await run.request("recovery:list")).toMatchObject([{ name: "New name" }]);
  expect(readRecovery(run.vault, "wenu_card")!.doc.name).toBe("New name");
  expect(await run.request("design:rename", "wenu_card", " ")).toBe(false);
});

test("two designs never share a copy, and a copy of another design is ignored", async () => {
  const ids = ["a b", "a_b", "a+b", "a~b"];
  for (const id of ids) {
    run.vault.importPackage(packageOf(id, documentOf(id, [[]])));
    await leaveUnsaved(id, `unsaved ${id}`);
  }
  expect(new Set(ids.map((id) => recoveryFile(run.vault, id))).size).toBe(4);
  expect((await run.request("recovery:list")).map(({ id }) => id).sort()).toEqual([...ids].sort());
  writeFileSync(recoveryFile(run.vault, "a_b"), readFileSync(recoveryFile(run.vault, "a b")));
  expect(await run.request("recovery:offer", "a_b")).toBeNull();
});

test("what can't be read is passed over; designs that are gone lose their copies; unknown ones get none", async () => {
  expect(await run.request("recovery:write", "wenu_none", documentOf("x", []))).toBe(false);
  expect(await run.request("recovery:list")).toEqual([]);
  expect(readdirSync(run.vault.root)).not.toContain("recovery");

  await leaveUnsaved();
  const folder = join(run.vault.root, "recovery");
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, "broken.json"), "{");
  writeFileSync(join(folder, "wenu_card.json.tmp"), "{");
  expect(await run.request("recovery:list")).toHaveLength(1);
  run.will.answer = [1];
  await run.request("design:delete", "wenu_card");
  expect(await run.request("recovery:list")).toEqual([]);
  expect(existsSync(recoveryFile(run.vault, "wenu_card"))).toBe(false);
});

test("a picture that only unsaved work uses is not reclaimed", async () => {
  const page = await run.request("vault:open", "wenu_card");
  const { url } = await run.request("asset:add-bytes", "wenu_card", picture(1), "PNG", "  ");
  await run.request("vault:save", "wenu_card", page);
  expect(await run.request("assets:list", true)).toHaveLength(1);
  await run.request("recovery:write", "wenu_card", { ...page, pages: [{ ...page.pages[0]!, elements: [image(url)] }] });
  expect(readRecovery(run.vault, "wenu_card")!.doc.pages[0]!.elements[0]!.src).toBe(pictureRef(picture(1)));
  // As each start does.
  run.vault.pruneAssetLinks();
  expect(await run.request("assets:reclaim")).toEqual({ deleted: 0, bytesFreed: 0 });
});
