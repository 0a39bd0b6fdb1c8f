import { existsSync, readFileSync } from "node:fs";
import { basename, join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { pdfPage } from "../src/selftest/measure/files";
import { type RunningApp, startApp } from "./app";
import { label } from "./designs";
import { openNew } from "./editor";

let run: RunningApp;
beforeAll(async () => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  run = await startApp();
});
afterAll(async () => {
  await run.stop();
  vi.restoreAllMocks();
});

test("the library shows a cover that is drawn while it is looked at", async () => {
  const { page } = await openNew(run, "Poster", [[label("Ana")]]);
  const cover = await page(async ({ need, all, until, find }) => {
    need("header .back").click();
    await until(() => find(".grid .card"));
    const card = (name: string) => all(".grid li").find((item) => item.querySelector(".name")?.textContent === name);
    card("Poster")!.querySelector<HTMLButtonElement>("[title=Duplicate]")!.click();
    return (await until(() => card("Poster copy")?.querySelector("img")))?.src;
  });
  expect(cover).toContain("cover.jpg");
});

test("the export menu saves what was changed and writes the pages that were asked for", async () => {
  const { page } = await openNew(run, "Menu", [[label("Starters")], [label("Mains")], [label("Desserts")]]);
  run.app.seams.forcedExportDir = run.folder;
  const exportAs = (format: string, pages: string) => page(async ({ need, until, find, enter }, format, pages) => {
    need("wenu-export-menu button.primary").click();
    (await until(() => find(`[data-format=${format}]`)))!.click();
    enter((await until(() => find<HTMLInputElement>(".page-range")))!, pages);
    need("wenu-export-menu .go").click();
    await until(() => find("header .reveal") ?? /failed/.test(need("header .status").textContent!));
    return [need("header .status").textContent, find("header .reveal")?.title];
  }, format, pages);

  await page(({ headerButton }) => headerButton("Add a rectangle")!.click());
  const [told, file] = await exportAs("png", "2-3");
  expect([told, basename(file!)]).toEqual(["Saved 2 PNGs, one per page — 1000 × 1400 px", "Menu-p2.png"]);
  expect(await page(({ find }) => find("header .save")!.textContent)).toBe("Saved");
  expect(existsSync(join(run.folder, "Menu-p3.png"))).toBe(true);

  // With a file to show and an element to export alone, all of the header has room: in a narrow window, and in half a small screen.
  for (const width of [820, 640]) {
    await run.window.setSize(width, 700);
    const right = await page(async ({ canvas, select, need, until, find }, width) => {
      await select(canvas().item(0));
      await until(() => find("header .quick-export") && innerWidth === width);
      return need("wenu-export-menu").getBoundingClientRect().right;
    }, width);
    expect(right).toBeLessThanOrEqual(width);
  }
  expect(await exportAs("jpeg", "9")).toEqual(['Export failed: No pages in "9": the design has 3', undefined]);
});

test("a PDF that includes the bleed is larger by it on each side", async () => {
  const { page } = await openNew(run, "Bleed", [[label("Ana")]], { print: { width: 5, height: 7, unit: "in" } });
  run.app.seams.forcedExportDir = run.folder;
  const file = await page(async ({ need, until, find }) => {
    need("wenu-export-menu button.primary").click();
    (await until(() => find("[data-format=pdf]")))!.click();
    (await until(() => find(".pdf-bleed")))!.click();
    need("wenu-export-menu .go").click();
    return (await until(() => find("header .reveal")))?.title;
  });
  // An eighth of an inch, in points.
  expect(pdfPage(readFileSync(file!))).toEqual([5, 7].map((inches) => (inches + 2 / 8) * 72));
});
