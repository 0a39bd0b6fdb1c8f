import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { DesignDocument } from "@wenucraft/design-format";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { documentOf, FONT_ID, hashOf, label, packageOf, PIXEL } from "../../tests/designs";
import { drawingCovers, headlessApp, type HeadlessApp } from "../../tests/headless";
import type { Exporters } from "../exports";

let run: HeadlessApp;
let jobs: Record<string, unknown>[];
const file = (name: string) => join(run.folder, name);

beforeEach(() => {
  run = headlessApp();
  jobs = [];
  const exporter = async (job: object) => {
    jobs.push(job as Record<string, unknown>);
    return { files: [] } as never;
  };
  const names = ["exportDesignPdf", "exportDesignImages", "exportDesignSvg", "exportDesignVideo", "exportForCricut"] as const;
  Object.assign(run.app.exporters, Object.fromEntries(names.map((name) => [name, exporter])) as Partial<Exporters>);
  run.vault.importPackage(packageOf("one", documentOf(" A/B: C? ", [[]])));
  run.vault.importPackage(packageOf("three", documentOf("Three", [[], [], []])));
});
afterEach(() => run.close());

test("the person chooses the file; the next export begins where the last one went", async () => {
  run.will.choose = [file("card.png"), null, file("card.png")];
  expect(await run.request("export:pdf", "one", { bleed: 1, pages: " " })).toEqual({ files: [], outDir: run.folder });
  expect(run.asked.dialogs[0]).toMatchObject({ title: "Export PDF document", button: "Export", defaultPath: expect.stringMatching(/\/A-B- C-\.pdf$/) });
  expect(jobs[0]).toMatchObject({ outFile: file("card.png.pdf"), doc: { id: "one" }, options: { bleed: false, background: true, paper: null } });

  expect(await run.request("export:image", "one", { format: "jpeg" })).toBeNull();
  expect(run.asked.dialogs[1]!.defaultPath).toBe(file("A-B- C-.jpg"));
  expect(jobs).toHaveLength(1);
  await run.request("export:image", "one", { fullSize: true });
  expect(jobs[1]).toMatchObject({ outDir: run.folder, baseName: "card", format: "png", fullSize: true });
});

test("what the person has chosen in the menu reaches the exporter", async () => {
  const sheet = { pages: "1", bleed: true, cropMarks: true, paper: "letter", multiple: true, background: false };
  run.will.choose = [file("a.pdf"), file("a.png"), file("a.mp4")];
  await run.request("export:pdf", "one", sheet);
  await run.request("export:image", "one", { dpi: 300, transparent: true });
  await run.request("export:video", "one", { audio: false });
  expect(jobs).toMatchObject([{ options: sheet }, { dpi: 300, transparent: true }, { audio: false }]);
});

test("a file shows what the editor does, though a package has taken the design's place meanwhile", async () => {
  const newer = file("newer.wenu");
  writeFileSync(newer, packageOf("one", documentOf("Newer", [[]])));
  const nameInFile = async () => {
    run.will.choose = [file("a.pdf")];
    await run.request("export:pdf", "one");
    return (jobs.at(-1)!["doc"] as DesignDocument).name;
  };
  const open = await run.request("vault:open", "one");
  await run.request("design:import", [newer]);
  expect(await nameInFile()).toBe(open.name);
  await run.request("vault:save", "one", { ...open, name: "Saved" });
  await run.request("design:import", [newer]);
  expect(await nameInFile()).toBe("Saved");
  await run.request("vault:open", "one");
  expect(await nameInFile()).toBe("Newer");
});

test.each([
  ["the extension that was added", "export:pdf", "one", {}, "a", ["a.pdf"]],
  ["another capitalisation of it", "export:pdf", "one", {}, "a.PDF", []],
  ["the name as the exporter spells it", "export:image", "one", {}, "a.PNG", ["a.png"]],
  ["a file for each page", "export:image", "three", { pages: "2-3" }, "a.png", ["a-p2.png", "a-p3.png"]],
  ["the pages that are exported alone", "export:image", "three", { pages: "3" }, "a.png", ["a-p3.png"]],
  ["the recording that stands in", "export:video", "one", {}, "a.mp4", ["a.webm"]],
  ["a cut file for each page", "export:cricut", "three", { mode: "cut" }, "a.svg", ["a-p1.svg", "a-p2.svg", "a-p3.svg"]],
  ["nothing for a single page's SVG", "export:svg", "three", { pages: "2" }, "a.svg", []],
] as const)("one question covers %s", async (_, channel, id, options, chosen, asked) => {
  for (const name of ["a.pdf", "a.PDF", "a.png", "a.mp4", "a.webm", "a.svg", ...[1, 2, 3].flatMap((page) => [`a-p${page}.png`, `a-p${page}.svg`])]) writeFileSync(file(name), "");
  run.will.choose = [file(chosen)];
  run.will.answer = [0];
  const answer = await run.request(channel, id, options);
  expect(run.asked.questions).toHaveLength(asked.length > 0 ? 1 : 0);
  for (const name of asked) expect(JSON.stringify(run.asked.questions[0])).toContain(name);
  // Declined: nothing is exported.
  expect(answer === null).toBe(asked.length > 0);
  expect(jobs).toHaveLength(asked.length > 0 ? 0 : 1);
});

test("a shop font becomes shapes also in a design that finds it in the library", async () => {
  const font = Buffer.from("not really a font");
  const ref = `assets/fonts/${hashOf(font)}.ttf`;
  const text = label("Ana", FONT_ID);
  run.vault.importPackage(packageOf("bought", documentOf("Bought", [[text]], { fonts: { [FONT_ID]: ref } }), { [ref]: font }, undefined, { source: "orvane" }));
  run.vault.importPackage(packageOf("other", documentOf("Other", [[text]])));
  run.will.choose = [file("a.svg")];
  await run.request("export:svg", "other");
  expect(jobs[0]).toMatchObject({ outlineFonts: [FONT_ID] });
});

test("deleted files make room on the library's disk, and stay when another one is full", async () => {
  const ref = `assets/fonts/${hashOf(PIXEL)}.ttf`;
  run.vault.importPackage(packageOf("gone", documentOf("Gone", [[label("Ana", FONT_ID)]], { fonts: { [FONT_ID]: ref } }), { [ref]: PIXEL }));
  run.vault.remove("gone");
  for (const [folder, isKept] of [["/proc", true], [run.folder, false]] as const) {
    run.will.choose = [file("a.pdf")];
    run.app.exporters.exportDesignPdf = () => Promise.reject(Object.assign(new Error(), { code: "ENOSPC", path: join(folder, "a.pdf") }));
    await expect(run.request("export:pdf", "one")).rejects.toThrow("The disk is full.");
    expect(run.vault.resolve(ref) !== null).toBe(isKept);
  }
});

test("an unattended run is asked nothing", async () => {
  run.app.seams.forcedExportDir = file("out");
  mkdirSync(file("out"));
  writeFileSync(file("out/A-B-_C-.webm"), "");
  await run.request("export:video", "one");
  expect(jobs[0]).toMatchObject({ outDir: file("out"), baseName: "A-B-_C-", audio: true });
  expect(run.app.lastExportDir).toBeNull();
});

test.each([
  ["export:pdf", "none", {}, "design none not found"],
  ["export:pdf", "three", { pages: "9" }, 'No pages in "9": the design has 3'],
  ["export:svg", "three", { pages: "x" }, '"x" is not a page'],
  ["export:object", "none", { bytes: new Uint8Array() }, "nothing to write"],
  ["export:object", "none", { bytes: PIXEL }, "design none not found"],
] as const)("%s of %s with %j is refused before the person is asked", async (channel, id, options, message) => {
  await expect(run.request(channel, id, options)).rejects.toThrow(message);
  expect(run.asked.dialogs).toEqual([]);
});

test("a recording ends with a last event, also when it fails; a cancelled one sends none", async () => {
  expect(await run.request("export:video", "one")).toBeNull();
  expect(run.events).toEqual([]);
  run.app.exporters.exportDesignVideo = async ({ onProgress }) => {
    onProgress?.({ phase: "recording", elapsed: 1, total: 5 });
    throw new Error("the recording is empty");
  };
  run.will.choose = [file("a.mp4")];
  await expect(run.request("export:video", "one")).rejects.toThrow("the recording is empty");
  expect(run.events).toEqual([["export:progress", { phase: "recording", elapsed: 1, total: 5 }], ["export:progress", null]]);
});

test("an element goes to a file named after it, byte for byte", async () => {
  run.will.choose = [file("logo")];
  const result = await run.request("export:object", "three", { bytes: [...PIXEL], name: "Logo.PNG", format: "jpeg" });
  expect(run.asked.dialogs[0]).toMatchObject({ title: "Export PNG", defaultPath: expect.stringMatching(/\/Three - Logo\.png$/) });
  expect(result).toEqual({ file: file("logo.png"), outDir: run.folder, bytes: PIXEL.length, format: "png" });
  expect(readFileSync(file("logo.png")).equals(PIXEL)).toBe(true);
});

test("covers are drawn one after another, again for a design that was saved meanwhile", async () => {
  const drawn: string[][] = [];
  let finish = () => {};
  run.app.exporters.generateCovers = async (job) => {
    drawn.push(job.ids);
    await new Promise<void>((resolve) => (finish = resolve));
    return drawingCovers(["three"])(job);
  };
  const save = async (id: string) => run.request("vault:save", id, await run.request("vault:open", id));
  await save("one");
  await vi.waitFor(() => expect(drawn).toEqual([["one"]]));
  for (const id of ["three", "one", "three"]) await save(id);
  finish();
  await vi.waitFor(() => expect(drawn).toEqual([["one"], ["three", "one"]]));
  expect(run.vault.coversDue()).toEqual(["three", "one"]);
  finish();
  await vi.waitFor(() => expect(run.app.covers.isDrawing).toBe(false));
  expect(run.vault.coversDue()).toEqual(["three"]);
});
