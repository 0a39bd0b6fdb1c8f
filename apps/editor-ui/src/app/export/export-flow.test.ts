import { Injector, runInInjectionContext } from "@angular/core";
import type { CricutExportResult, ImageExportResult, PdfExportResult, VideoExportResult } from "@wenucraft/bridge";
import { expect, test, vi } from "vitest";
import { DesignSaver } from "../session/design-saver";
import { DesignSession } from "../session/design-session";
import { StatusLine } from "../session/status-line";
import { openSession, pending } from "../session/testing";
import { CanvasBridge } from "../state/canvas-bridge";
import { DesignStore } from "../state/design-store";
import { PLATFORM_BRIDGE, type PlatformBridge } from "../state/platform-bridge";
import { ExportFlow } from "./export-flow";
import { outcome } from "./export-outcome";
import { exportSizeOf } from "./export-size";
import { recordingProgress } from "./recording-progress";

async function openFlow(host: Partial<PlatformBridge>) {
  const open = openSession(host);
  await open.session.openDesign("card");
  const injector = Injector.create({
    providers: [
      { provide: PLATFORM_BRIDGE, useValue: open.platform },
      { provide: DesignStore, useValue: open.store },
      { provide: CanvasBridge, useValue: { dirty: open.dirty } },
      { provide: DesignSaver, useValue: open.saver },
      { provide: DesignSession, useValue: open.session },
      { provide: StatusLine, useValue: open.status },
    ],
  });
  return { ...open, flow: runInInjectionContext(injector, () => new ExportFlow()) };
}

const written = { files: ["/out/card.pdf"], pages: [{ page: 1, route: "vector" }], copies: 1 } as PdfExportResult;

test("unsaved work is saved before it is exported, and the written file can be shown until the editor is left", async () => {
  const answer = pending<PdfExportResult | null>();
  const exportPdf = vi.fn(() => answer.promise);
  const { flow, edit, platform, status, session } = await openFlow({ exportPdf });
  edit("red");
  const exporting = flow.exportAs({ format: "pdf", bleed: true });
  await vi.waitFor(() => expect(exportPdf).toHaveBeenCalledWith("card", { bleed: true }));
  expect(platform.saveDesign).toHaveBeenCalledTimes(1);
  expect([flow.busy(), status.text()]).toEqual([true, "Rendering PDF…"]);
  answer.resolve(written);
  await exporting;
  expect([flow.busy(), status.text(), flow.exported()]).toEqual([false, "Saved card.pdf — 1 page", "/out/card.pdf"]);
  await session.backToLibrary();
  expect(flow.exported()).toBeNull();
});

test("a window that is closed during an export waits for the file and stays after a failure, unless it is closed again", async () => {
  const answer = pending<PdfExportResult | null>();
  const { flow } = await openFlow({ exportPdf: () => answer.promise });
  expect(await flow.mayClose()).toBe(true);
  void flow.exportAs({ format: "pdf" });
  const first = flow.mayClose();
  expect(flow.notes()).toEqual([{ message: expect.stringContaining("Close it again to give the export up.") }]);
  expect(await flow.mayClose()).toBe(true);
  answer.reject(new Error("disk full"));
  expect(await first).toBe(false);
  expect(flow.notes()).toEqual([]);
});

test("a window stays after Cancel, though an export ends, until it is to be closed again", async () => {
  const answers = [pending<PdfExportResult | null>(), pending<PdfExportResult | null>()];
  const exportPdf = vi.fn(() => answers[exportPdf.mock.calls.length - 1]!.promise);
  const { flow, status } = await openFlow({ exportPdf });
  for (const [isCalledOff, answer] of [[true, answers[0]!], [false, answers[1]!]] as const) {
    const exporting = flow.exportAs({ format: "pdf" });
    const first = flow.mayClose();
    if (isCalledOff) {
      expect(await flow.mayClose()).toBe(true);
      flow.stay();
      expect([flow.notes(), status.text()]).toEqual([[], ""]);
    }
    answer.resolve(written);
    await exporting;
    expect(await first).toBe(!isCalledOff);
  }
});

test("work that can't be saved isn't exported", async () => {
  const exportPdf = vi.fn();
  const { flow, edit, status } = await openFlow({ exportPdf, saveDesign: () => Promise.reject(new Error("disk full")) });
  edit("red");
  await flow.exportAs({ format: "pdf" });
  expect(exportPdf).not.toHaveBeenCalled();
  expect(status.text()).toBe("Save failed: disk full");
});

test("what can't be cut is said in full until another design opens, and why an export failed where the status line has no room for it", async () => {
  const problems = [{ kind: "image", message: "1 picture.", file: "card-p2.svg" }, { kind: "clip", message: "1 mask.", file: "card-p2.svg" }];
  const exportCricut = vi.fn<NonNullable<PlatformBridge["exportCricut"]>>().mockResolvedValue({ files: ["card-p1.svg"], mode: "cut", ok: false, problems, inches: null, outDir: "" });
  const { flow, session } = await openFlow({ exportCricut, exportPdf: () => Promise.reject(new Error("30000 px is larger than the 20000 px limit — choose a lower resolution")) });
  await flow.exportAs({ format: "cricut", mode: "cut" });
  expect(flow.notes()).toEqual(problems);
  await session.switchDesign("other");
  expect(flow.notes()).toEqual([]);
  await flow.exportAs({ format: "pdf" });
  expect(flow.notes()).toEqual([{ message: expect.stringMatching(/^Export failed: 30000 px .* resolution$/) }]);
});

test.each([
  ["fails", () => Promise.reject(new Error("timeout 60000ms at render")), "Export failed: timeout 60000ms at render"],
  ["is cancelled", () => Promise.resolve(null), ""],
])("an export that %s leaves no file to show", async (_, second, told) => {
  const exportPdf = vi.fn<NonNullable<PlatformBridge["exportPdf"]>>().mockResolvedValueOnce(written).mockImplementationOnce(second);
  const { flow, status } = await openFlow({ exportPdf });
  await flow.exportAs({ format: "pdf" });
  await flow.exportAs({ format: "pdf" });
  expect([status.text(), flow.exported(), flow.busy()]).toEqual([told, null, false]);
});

const png = { width: 1500, height: 2100 };
test.each([
  [outcome.pdf({ ...written, copies: 2, sheet: { paper: "8.5 × 11 in (Letter)" }, pages: [{ route: "raster" }, {}] } as PdfExportResult), "Saved card.pdf — 2 pages on 8.5 × 11 in (Letter), 2 to a sheet, 1 as images"],
  [outcome.images({ files: ["C:\\out\\a.png"], pages: [png] } as ImageExportResult, "PNG"), "Saved a.png — 1500 × 2100 px"],
  [outcome.images({ files: ["a", "b"], pages: [png, png] } as ImageExportResult, "JPG"), "Saved 2 JPGs, one per page — 1500 × 2100 px"],
  [outcome.svg({ files: ["a.svg", "b.svg"], pages: [], outlinedFonts: ["x"], outDir: "" }), "Saved a.svg and 1 more — text in orvane fonts written as shapes"],
  [outcome.cricut({ files: ["a.svg"], mode: "cut", ok: true, problems: [{ message: "One." }, { message: "Two." }] } as CricutExportResult), "Saved a.svg — ready for Design Space — One. Two."],
  [outcome.video({ file: "a.webm", format: "webm", ...png, seconds: 5, audio: true } as VideoExportResult), "Saved a.webm — 1500 × 2100, 5 s with sound — saved as WEBM: this machine cannot encode MP4"],
  [outcome.video({ file: "a.mp4", format: "mp4", ...png, seconds: 5, audio: false, lostMusic: true } as VideoExportResult), "Saved without the music, which can't be read: a.mp4 — 1500 × 2100, 5 s"],
])("%s", (told, expected) => {
  expect(told).toBe(expected);
});

test("a video's length and soundtrack count only where it can be recorded", async () => {
  const { store } = await openFlow({});
  const page = { page_num: 1, elements: [], background: null };
  const design = { ...store.document()!, pages: [page, { ...page, time: 3.3 }, { ...page, time: 3.3 }, { ...page, time: 3.3 }], music: { url: "wenu://vault/a.mp3" }, bleed_value: 0 };
  expect(exportSizeOf(design, true)).toMatchObject({ inches: null, bleed: 0.125, pageCount: 4, motion: { seconds: 12.9, music: "included" } });
  expect(exportSizeOf(design, false).motion).toBeNull();
});

test.each([
  [{ phase: "recording", elapsed: 4.2, total: 20 }, 21, "Recording the video — 4 s of 20 s. It plays through once, in real time."],
  [{ phase: "recording", elapsed: 21, total: 20 }, 99, "Recording the video — 20 s of 20 s. It plays through once, in real time."],
  [{ phase: "saving", elapsed: 20, total: 20 }, 100, "Saving the file…"],
] as const)("%j fills %i %% of the bar", (progress, percent, text) => {
  expect(recordingProgress(progress)).toEqual({ percent, text });
});
