import { execFileSync, spawn } from "node:child_process";
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { REQUEST_CHANNELS } from "@wenucraft/bridge";
import type { model } from "@wenucraft/canvas-engine";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type RunningApp, startApp } from "./app";
import { documentOf, fontOf, hashOf, image, label, packageOf, picture, pictureRef, PIXEL, shape } from "./designs";
import { openNew } from "./editor";

let run: RunningApp;
beforeEach(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
});
afterEach(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

const file = (name: string, content: Uint8Array | string = PIXEL) => {
  const path = join(run.folder, name);
  writeFileSync(path, content);
  return path;
};

test("a real page gets an answer to every request that the bridge has", async () => {
  const { seams } = run.app;
  const design = packageOf("wenu_card", documentOf("Card", [[image(pictureRef(picture(1))), label("Ana")]]), { [pictureRef(picture(1))]: picture(1) });
  Object.assign(seams, {
    forcedImportPaths: [file("card.wenu", design)],
    forcedImagePath: file("photo.png"),
    forcedVideoPath: file("clip.mp4", "clip"),
    forcedAudioPath: file("song.mp3", "song"),
    forcedShapePath: file("star.svg", "<svg/>"),
    forcedFontPaths: [file("nice.ttf", fontOf(65, 66))],
    forcedLogPath: join(run.folder, "log.txt"),
    forcedExportPath: join(run.folder, "out.wenu"),
    forcedExportDir: join(run.folder, "exports"),
    forcedUnsavedChoice: "cancel",
    forcedRecoverChoice: "restore",
    forcedContextChoice: ["duplicate"],
  });
  const bytes = `Uint8Array.from(atob("${PIXEL.toString("base64")}"), (letter) => letter.charCodeAt(0))`;
  const hash = JSON.stringify(hashOf(PIXEL));
  const id = '"wenu_card"';
  // Of what the exporters do their own tests tell.
  for (const name of Object.keys(run.app.exporters)) Object.assign(run.app.exporters, { [name]: async () => ({ files: [name] }) });

  await run.app.shell.clipboard.writeImage(PIXEL);

  const requests: [method: keyof typeof REQUEST_CHANNELS, args: string, answer: unknown][] = [
    ["currentSession", "", null],
    ["signIn", '"Mia"', { displayName: "Mia" }],
    ["signOut", "", true],
    ["importDesigns", "", [{ ok: true, id: "wenu_card", assetsAdded: 1 }]],
    ["listDesigns", "null, { limit: 5 }", [{ id: "wenu_card", name: "Card", pageCount: 1 }]],
    ["countDesigns", "", 1],
    ["loadDesign", id, { id: "wenu_card", name: "Card", controlIconBase: "wenu://app/icons" }],
    ["saveDesign", `${id}, await wenu.loadDesign(${id})`, { saved: true }],
    ["addImage", id, { name: "photo.png", mime: "image/png" }],
    ["addAudio", id, { name: "song" }],
    ["addShape", id, { name: "star" }],
    ["addVideo", id, { name: "clip.mp4" }],
    ["addAssetBytes", `${id}, ${bytes}, "png", "photo"`, { shared: true }],
    ["expectDrawings", "", undefined],
    ["storeSprite", `${id}, ${bytes}, "sheet"`, { bytes: PIXEL.length }],
    ["listPictures", "", expect.arrayContaining([expect.objectContaining({ name: "photo.png" })])],
    ["listClips", "", [{ ext: "mp4", designs: ["Card"] }]],
    ["listMusic", "", [{ ext: "mp3" }]],
    ["usePicture", `${id}, ${hash}`, { ref: pictureRef(PIXEL) }],
    ["renamePicture", `${hash}, "balloons"`, { renamed: true }],
    ["savePicture", `${hash}, "png", ""`, { bytes: PIXEL.length }],
    ["removePicture", `${hash}, {}`, { removed: false, usedBy: [{ id: "wenu_card", name: "Card" }] }],
    ["dropMissingAssets", id, { dropped: 0, cleared: 0 }],
    ["addFonts", "", [{ name: "nice", shared: false }]],
    ["listFonts", "", [{ name: "nice", source: "upload" }]],
    ["clipboardImage", "", { ext: "png", width: 1, height: 1 }],
    ["dropClipboardImage", "", undefined],
    ["exportPdf", id, { files: ["exportDesignPdf"] }],
    ["exportImage", id, { files: ["exportDesignImages"] }],
    ["exportSvg", id, { files: ["exportDesignSvg"] }],
    ["exportVideo", id, { files: ["exportDesignVideo"] }],
    ["exportCricut", id, { files: ["exportForCricut"] }],
    ["exportObject", `${id}, { bytes: ${bytes}, name: "Star" }`, { bytes: PIXEL.length, format: "png" }],
    ["exportDesign", id, { selfContained: true, fontsOmittedNames: [] }],
    ["createDesign", "{ width: 10, height: 10 }", { id: expect.stringMatching(/^wenu_/) }],
    ["renameDesign", `${id}, "Party"`, true],
    ["duplicateDesign", id, { id: expect.stringMatching(/^wenu_/) }],
    ["designTags", `${id}, ["Demo"]`, ["demo"]],
    ["allTags", "", [{ tag: "demo", count: 1 }]],
    ["listAssets", "true", []],
    ["assetTotals", "true", { files: 0, bytes: 0, uses: 0, saved: 0 }],
    ["reclaimAssets", "", { deleted: 0, bytesFreed: 0 }],
    ["vaultStats", "", { designs: 3 }],
    ["writeRecovery", `${id}, await wenu.loadDesign(${id})`, true],
    ["listRecovery", "", [{ id: "wenu_card", name: "Party" }]],
    ["offerRecovery", id, { id: "wenu_card" }],
    ["clearRecovery", id, true],
    ["askUnsaved", '"Party"', "cancel"],
    ["showContextMenu", "{ hasSelection: true }", "duplicate"],
    ["setEditorDirty", "false", true],
    ["saveLog", "", join(run.folder, "log.txt")],
    ["updateState", "", { status: "idle", current: run.app.description.version }],
    ["checkForUpdate", "", { status: "idle" }],
    ["installUpdate", "", false],
    ["downloadUpdate", "", undefined],
  ];
  for (const [method, args, answer] of requests) {
    const got = await run.page(`(async () => wenu.${method}(${args}))().catch((error) => ({ rejected: error.message }))`);
    if (typeof answer === "object" && answer !== null) expect(got, method).toMatchObject(answer);
    else expect(got, method).toEqual(answer);
  }
  const elsewhere = ["revealFile", "deleteDesign", "askDeletePage", "closeNow"];
  expect([...requests.map(([method]) => method), ...elsewhere].sort()).toEqual(Object.keys(REQUEST_CHANNELS).sort());
  expect(readFileSync(join(run.folder, "log.txt"), "utf8")).toMatch(/^Wenucraft [\d.]+\n\w+ \w+, shell [\d.]+, chromium [\d.]+\nlibrary: .+ \(designs 3, files \d+, 0MB\)\nsaved: /);
});

/** As a person does: through the window manager. */
const pressClose = () => execFileSync("wmctrl", ["-x", "-c", "wenucraft"]);

test("a window with a value that was only just typed stays until the person lets it go, and asks once for each attempt", async () => {
  const { page } = await openNew(run, "Card", [[label("Ana")]]);
  const { input } = run.window;
  await page(({ canvas, select }) => select(canvas().getObjects()[0]!));
  await run.click("wenu-transform-controls .pair input");
  await input.text("7");
  await vi.waitFor(() => expect(run.app.editorDirty).toBe(true), 5000);
  const asked = vi.spyOn(run.window, "messageBox");
  const asksToSave = (times: number) => vi.waitFor(async () => {
    // The box has the focus, on the button that saves.
    expect([asked.mock.calls.length, await run.page("document.activeElement.style.display")]).toEqual([times, "contents"]);
  }, 5000);

  for (const attempt of [1, 2]) {
    pressClose();
    await asksToSave(attempt);
    await input.key("Escape");
  }
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect([asked.mock.calls.length, run.window.closed]).toEqual([2, false]);

  pressClose();
  await asksToSave(3);
  await input.key("ArrowRight");
  // The page may go before the key is let go.
  await input.key("Enter").catch(() => {});
  expect(await run.ended).toBe(0);
  expect(run.app.vault.db.open).toBe(false);
});

/** Closes the window while a PDF is written, which ends with `finish`. */
async function closeDuringExport() {
  const { page } = await openNew(run, "Card", [[label("Ana")]]);
  run.app.seams.forcedExportDir = run.folder;
  let answer = (_result: never) => {};
  run.app.exporters.exportDesignPdf = () => new Promise((resolve) => (answer = resolve));
  await page(async ({ until, find }) => {
    find("wenu-export-menu > button")!.click();
    (await until(() => find("wenu-export-menu .sheet .primary")))!.click();
  });
  await vi.waitFor(() => expect(run.app.editorDirty).toBe(true), 10_000);
  pressClose();
  const status = () => page(({ find }) => find("header .status")?.textContent ?? "");
  await vi.waitFor(async () => expect(await status()).toMatch(/^The window closes/));
  return { page, status, finish: () => answer({ files: [join(run.folder, "card.pdf")], pages: [{}], copies: 1 } as never) };
}

test("a window that is closed during an export goes once the file is written", async () => {
  const { finish } = await closeDuringExport();
  expect(run.window.closed).toBe(false);
  finish();
  expect(await run.ended).toBe(0);
});

test("whoever answers Cancel goes on: Escape closes the open dialog, and the window stays once an export is finished", async () => {
  const { page, status, finish } = await closeDuringExport();
  const { input } = run.window;
  await page(async ({ texts, select }) => select(texts()[0]!));
  await input.key("ArrowRight");
  await run.click("header .add-qr");
  const isOpen = () => page(({ find }) => Boolean(find("wenu-qr-dialog")));
  await vi.waitFor(async () => expect(await isOpen()).toBe(true));
  pressClose();
  await vi.waitFor(async () => expect(await run.page("document.activeElement.style.display")).toBe("contents"));
  await input.key("Escape");
  await vi.waitFor(async () => expect(await status()).not.toMatch(/^The window closes/));
  await input.key("Escape");
  await vi.waitFor(async () => expect(await isOpen()).toBe(false));

  finish();
  await vi.waitFor(async () => expect(await status()).toMatch(/^Saved/));
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(run.window.closed).toBe(false);
});

test("a window without unsaved work closes at once", async () => {
  await run.page("wenu.setEditorDirty(true).then(() => wenu.setEditorDirty(false))");
  pressClose();
  expect(await run.ended).toBe(0);
});

test("an editor page that crashed comes back, and no longer holds the window", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  await run.page("wenu.setEditorDirty(true)");
  const waiting = run.page("new Promise(() => {})");
  for (const pid of renderers()) process.kill(pid, "SIGKILL");
  await expect(waiting).rejects.toThrow("crashed");
  await vi.waitFor(async () => expect(await run.page("wenu.countDesigns()")).toBe(0), 10_000);
  pressClose();
  expect(await run.ended).toBe(0);
});

/** The processes that draw this run's pages. */
function renderers(): number[] {
  const processes = execFileSync("ps", ["-eo", "pid=,ppid=,args="], { encoding: "utf8" }).split("\n").map((line) => {
    const [pid, parent, ...args] = line.trim().split(/\s+/);
    return { pid: Number(pid), parent: Number(parent), args: args.join(" ") };
  });
  const ours = new Set(processes.filter(({ args }) => args.includes(run.folder)).map(({ pid }) => pid));
  for (const { pid, parent } of processes.sort((a, b) => a.pid - b.pid)) if (ours.has(parent)) ours.add(pid);
  return processes.filter(({ pid, args }) => ours.has(pid) && args.includes("--type=renderer")).map(({ pid }) => pid);
}

test("a second start on the same library brings the first to the front, and an unattended one fails", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const library = run.app.places.VAULT_DIR;
  const inFront = () => execFileSync("xdotool", ["getactivewindow", "getwindowname"], { encoding: "utf8" }).trim();
  const other = spawn("zenity", ["--info", "--title=Another program"], { stdio: "ignore" });
  try {
    await vi.waitFor(() => expect(inFront()).toBe("Another program"), 5000);
    await expect(startApp({ library })).rejects.toThrow("ended with code 0");
    await vi.waitFor(() => expect(inFront()).toBe("Wenucraft"), 5000);
  } finally {
    other.kill();
  }
  await expect(startApp({ library, args: ["--smoke"] })).rejects.toThrow("ended with code 1");
  expect(await run.page("wenu.countDesigns()")).toBe(0);
});

test("once a graphics driver has restarted, the page and its open text are there again by themselves, and one types on", async () => {
  const { page } = await openNew(run, "Woken", [[...[0, 80, 160, 240].map((left) => shape(`${left}`, left)), label("Ana")]]);
  await page(async ({ canvas, texts, select }) => {
    const text = texts()[0]!;
    await select(text);
    text.enterEditing();
    canvas().renderAll();
    canvas().lowerCanvasEl.addEventListener("contextlost", () => (document.title = "emptied"));
  });
  // Without the caret, which blinks.
  const drawn = () => page(({ all }) => all<HTMLCanvasElement>("wenu-canvas canvas:not(.upper-canvas)").map((surface) => surface.toDataURL()));
  const before = await drawn();
  const processes = execFileSync("ps", ["-eo", "pid=,args="], { encoding: "utf8", maxBuffer: 1e8 }).split("\n");
  process.kill(parseInt(processes.find((line) => line.includes("--type=gpu-process") && line.includes(run.folder))!), "SIGKILL");
  await page(({ until }) => until(() => document.title === "emptied"));
  await vi.waitFor(async () => expect(await drawn()).toEqual(before));
  await run.window.input.text("b");
  await vi.waitFor(async () => expect(await page(({ canvas }) => (canvas().getActiveObject() as model.Textbox).text)).toContain("b"));
});
