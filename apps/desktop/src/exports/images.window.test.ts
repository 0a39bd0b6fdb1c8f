/*
 * Writes pages as PNG and JPEG through exportDesignImages and reads sizes and density back from
 * the bytes on disk. The first table covers how resolution, print size and scale decide the
 * pixels; the second covers requests that are refused before a folder is made. The last test lets
 * drawing itself fail and checks that the older file and the list of windows are as before. One
 * studio serves them all, with folders of their own for the pages written by the first table.
 */
import { existsSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { documentOf, label } from "../../tests/designs";
import { type ExportStudio, openStudio, pageForm } from "../../tests/exporting";
import type { ImageJob } from "./exporters";
import { exportDesignImages } from "./images";

let studio: ExportStudio;
beforeAll(async () => {
  studio = await openStudio();
});
afterAll(() => studio.close());

const PRINT = { width: 5, height: 7, unit: "in" } as const;
/**
 * The two sides ask for slightly different factors, 2700 / 500 = 5.4 and 1119 / 207 = 5.406. The
 * larger one is used, so that the picture is filled to its edges.
 */
const MUG = { width: 500, height: 207, print: { width: 2700, height: 1119, unit: "px" } } as const;
const design = (pages: number, more = {}) => pageForm(documentOf("Card", Array.from({ length: pages }, (_, page) => [label(`Page ${page + 1}`)]), { width: 750, height: 1050, ...more }));

/**
 * `job` comes last and can replace each default, the document and the format included.
 */
const exportImages = (folder: string, job: Partial<ImageJob>) =>
  exportDesignImages({ ...studio, doc: design(1), outDir: join(studio.folder, folder), baseName: "card", format: "png", ...job });

// A 208 by 500 canvas printed at 2.5 by 6 inches needs 750 by 1800 pixels. The factor 750 / 208
// alone would make it 1803 high, so the exact size is passed along. For a print of 5 by 6 inches
// the canvas would lose 150 of its 1050 units, far above the 2 that are tolerated, so it is drawn
// whole at 1500 by 2100.
test.each<[string, Partial<ImageJob>, object]>([
  ["at a print resolution", { doc: design(1, { print: PRINT }), dpi: 300 }, { files: ["card.png"], size: [1500, 2100], multiplier: 2, dpi: 300 }],
  ["as large as they are printed, though the canvas has rounded sides", { doc: design(1, { width: 208, height: 500, print: { width: 2.5, height: 6, unit: "in" } }), dpi: 300 }, { files: ["card.png"], size: [750, 1800], multiplier: 750 / 208, dpi: 300 }],
  ["whole, though the print has another shape", { doc: design(1, { print: { ...PRINT, height: 6 } }), dpi: 300 }, { files: ["card.png"], size: [1500, 2100], multiplier: 2, dpi: 300 }],
  ["chosen ones of several", { doc: design(3), pages: "3,1", format: "jpeg" }, { files: ["card-p1.jpg", "card-p3.jpg"], size: [750, 1050], multiplier: 1, dpi: null }],
  ["as JPEG at a print resolution", { doc: design(1, { print: PRINT }), dpi: 300, format: "jpeg" }, { files: ["card.jpg"], size: [1500, 2100], multiplier: 2, dpi: 300 }],
  ["one of several, without a print size", { doc: design(3), pages: "2", dpi: 300, scale: 0.1 }, { files: ["card-p2.png"], size: [75, 105], multiplier: 0.1, dpi: null }],
  ["at the size they were made for", { doc: design(1, MUG), fullSize: true }, { files: ["card.png"], size: [2700, 1119], multiplier: 1119 / 207, dpi: null }],
  ["at the size they were made for, where the canvas has it", { doc: design(1), fullSize: true }, { files: ["card.png"], size: [750, 1050], multiplier: 1, dpi: null }],
  ["of a canvas with parts of pixels", { doc: design(1, { width: 500.5, height: 700.25 }) }, { files: ["card.png"], size: [501, 700], multiplier: 1, dpi: null }],
])("pages are written %s", async (name, job, expected) => {
  const { pages, files, ...result } = await exportImages(name, job);
  const folder = join(studio.folder, name);
  const written = readdirSync(folder).sort();
  // Comparing with the whole folder also shows that no unfinished file was left beside the pages.
  expect(files).toEqual(written.map((file) => join(folder, file)));
  // The size of the first page stands for the others, which share the canvas.
  const [{ width, height }] = pages as [typeof pages[number]];
  expect({ files: written, size: [width, height], ...result }).toEqual(expected);
  for (const [index, file] of files.entries()) {
    const bytes = readFileSync(file);
    expect(bytes.length).toBe(pages[index]!.bytes);
    // A JPEG begins with ffd8 and has its horizontal density at byte 14, which is 1 when no
    // resolution was asked for. A PNG has its width at byte 16 and its height at byte 20.
    if (job.format === "jpeg") expect([bytes.toString("hex", 0, 2), bytes.readUInt16BE(14)]).toEqual(["ffd8", result.dpi ?? 1]);
    else expect([bytes.readUInt32BE(16), bytes.readUInt32BE(20)]).toEqual([width, height]);
  }
});

// The size limit looks at the longer side: 1050 × 20 = 21000.
test.each<[string, Partial<ImageJob>, string]>([
  ["other formats", { format: "gif" as "png" }, "unsupported format gif"],
  ["pages that aren't there", { pages: "7" }, 'No pages in "7": the design has 1'],
  ["too large a picture", { scale: 20 }, "21000 px is larger than the 20000 px limit — choose a lower resolution"],
])("%s are refused before anything is made", async (_, job, message) => {
  await expect(exportImages("refused", job)).rejects.toThrow(message);
  // The folder is created after these checks, so its absence shows that they came first.
  expect(existsSync(join(studio.folder, "refused"))).toBe(false);
});

test("a page that can't be drawn ends the export: the older file stays, and no window", async () => {
  // The older file has the very name that the exports below would write.
  writeFileSync(join(studio.folder, "card.png"), "older");
  const before = readdirSync(studio.folder);
  // The address names a font file that was never stored.
  const lost = { ...design(1), fontUrls: { zunFontLost: "wenu://vault/lost.woff" } };
  await expect(exportImages(".", { doc: lost })).rejects.toThrow("The font zunFontLost could not be loaded");
  await expect(exportImages(".", { doc: design(1, { width: 0 }) })).rejects.toThrow("The design has no size.");
  // More pixels than a drawing surface can have.
  for (const format of ["png", "jpeg"] as const) {
    // 19000 pixels a side pass the limit of 20000, so the failure shows only when the drawn
    // picture comes back without bytes.
    await expect(exportImages(".", { doc: design(1, { width: 1000, height: 1000 }), scale: 19, format })).rejects.toThrow("page 1 rendered empty");
  }
  expect(readFileSync(join(studio.folder, "card.png"), "utf8")).toBe("older");
  // The same list of files means no unfinished one is left either, and the empty list means that
  // each failed export closed its window.
  expect([readdirSync(studio.folder), studio.shell.windows()]).toEqual([before, []]);
});
