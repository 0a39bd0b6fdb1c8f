/*
 * Walks through up to a hundred designs of the vault and measures what each costs the page and the
 * exporters. For each design the loop opens its card, runs `measure` in the page, exports the
 * stored design from the main process and goes back to the library for the next card. Rows are
 * printed as they come and written together at the end, so a run that breaks off leaves only the
 * printed ones.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { PageDesign } from "@wenucraft/bridge";
import type { App } from "../app";
import { resolveDesign } from "../page-form/resolve-design";
import { benchOut } from "../page-driver/bench-out";
import { inPage, type PageTools } from "../page-driver/page-tools";
import { openCard, signIn, steadyPage } from "../page-driver/steps";

/** How long opening, redrawing, dragging and exporting take for the designs of the library. */
export async function perf(app: App): Promise<void> {
  const folder = join(tmpdir(), "wenu-perf");
  mkdirSync(folder, { recursive: true });
  // These answers stay in place for the whole run, so that no question holds up the loop.
  Object.assign(app.seams, { forcedExportDir: folder, forcedUnsavedChoice: "discard", forcedRecoverChoice: "keep" });
  // Chromium slows timers and animation frames of a window in the background, and `measure` waits
  // for frames.
  await app.mainWindow!.setBackgroundThrottling(false);
  const page = inPage(app.mainWindow!);
  await page(({ wait }) => wait(2500));
  await page(signIn, "Perf");

  const rows: object[] = [];
  for (const { id, name } of app.vault.list({ limit: 100 })) {
    const clicked = await page(openCard, name);
    if (clicked === null) {
      console.log(`  skip ${name}`);
      continue;
    }
    // Subtracts what `openCard` answered from what `steadyPage` answers, so both must be times of
    // the same clock.
    const openMs = Math.round((await page(steadyPage, 300)) - clicked);
    const doc = resolveDesign(app.vault, id)!;
    // The parts are evaluated in order: the page is measured first, then the exports run, and the
    // memory of the main process is read after them.
    const row = {
      name: name.slice(0, 34),
      pages: doc.pages.length,
      ...(await page(measure, openMs)),
      ...(await timeExports(app, doc, folder)),
      mainRssMB: Math.round(process.memoryUsage().rss / 2 ** 20),
    };
    rows.push(row);
    console.log(`  ${JSON.stringify(row)}`);
    await page(async ({ find, until }) => {
      find("header .back")?.click();
      await until(() => find("wenu-library .grid li"), 1200);
    });
  }
  writeFileSync(join(benchOut(app), "perf.json"), JSON.stringify(rows, null, 2));
  console.log("PERF DONE");
  await app.end(0);
}

/** In the page, by its own clock, so that the way to the main process doesn't count. */
async function measure({ canvas }: PageTools, openMs: number) {
  const tenth = (ms: number) => Math.round(ms * 10) / 10;
  const frame = () => new Promise((done) => requestAnimationFrame(done));
  // Sorts in place. Without the comparison, numbers would be sorted as text, with 10 before 9.
  const sorted = (times: number[]) => times.sort((a, b) => a - b);
  const page = canvas();
  const time = (work: () => void) => {
    const start = performance.now();
    work();
    return performance.now() - start;
  };
  // Of ten redraws the sixth fastest counts, so a single slow one doesn't shift the figure.
  const redrawMs = tenth(sorted(Array.from({ length: 10 }, () => time(() => page.renderAll())))[5]!);
  const objects = page.getObjects();
  const opened = { objects: objects.length, openMs, redrawMs };
  // A page without objects has nothing to drag, so its row lacks the drag and heap figures.
  if (objects.length === 0) return opened;

  const selectable = objects.filter((object) => object.selectable);
  const area = (object: (typeof objects)[number]) => object.getScaledWidth() * object.getScaledHeight();
  // `reduce` has no start value and would throw on an empty list, which the return above rules
  // out.
  const biggest = (selectable.length > 0 ? selectable : objects).reduce((best, object) => (area(object) > area(best) ? object : best));
  const left = biggest.left;
  page.setActiveObject(biggest);
  const drags: number[] = [];
  for (let i = 0; i < 30; i += 1) {
    // Only the work of one step is timed; the wait for the next frame stays outside.
    drags.push(time(() => {
      biggest.set({ left: left + i });
      biggest.setCoords();
      page.fire("object:moving", { target: biggest } as never);
      page.renderAll();
    }));
    await frame();
  }
  biggest.set({ left });
  biggest.setCoords();
  page.discardActiveObject();
  page.renderAll();
  // Only Chromium has `performance.memory`; elsewhere the heap is given as 0.
  const heap = (performance as { memory?: { usedJSHeapSize: number } }).memory?.usedJSHeapSize ?? 0;
  const byTime = sorted(drags);
  // Of 30 sorted times, index 15 is the upper middle one and index 29 the slowest.
  return { ...opened, dragMs: tenth(byTime[15]!), dragWorstMs: tenth(byTime[29]!), biggest: biggest.type, heapMB: Math.round(heap / 2 ** 20) };
}

async function timeExports(app: App, doc: PageDesign, outDir: string): Promise<Record<string, number | string>> {
  const job = { shell: app.shell, doc, rendererHtml: app.places.RENDERER_HTML, vaultRoot: app.vault.root };
  // A failed export puts its message into the row in place of a time, and the run goes on.
  const timed = async (work: () => Promise<unknown>) => {
    const start = performance.now();
    try {
      await work();
      return Math.round(performance.now() - start);
    } catch (error) {
      return `error: ${(error as Error).message}`;
    }
  };
  if (doc.video || doc.pages.some(({ effect }) => effect)) {
    return { videoMs: await timed(() => app.exporters.exportDesignVideo({ ...job, outDir, baseName: "perf" })) };
  }
  // The second export starts only when the first has ended, so they don't slow each other down.
  return {
    pngMs: await timed(() => app.exporters.exportDesignImages({ ...job, outDir, baseName: "perf", format: "png", scale: 1 })),
    pdfMs: await timed(() => app.exporters.exportDesignPdf({ ...job, outFile: join(outDir, "perf.pdf"), options: {} })),
  };
}
