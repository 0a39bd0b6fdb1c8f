import { signal } from "@angular/core";
import { expect, test } from "vitest";
import { exportOptions } from "./export-options";
import type { ExportSize } from "./export-size";
import { describePixels, describeVideo } from "./raster-size";

const CARD: ExportSize = { width: 750, height: 1050, inches: { width: 5, height: 7 }, full: null, motion: null, pageCount: 1, bleed: 0.125 };
const POST: ExportSize = { ...CARD, width: 1200, height: 1200, inches: null };

function menuFor(size: ExportSize) {
  const shown = signal(size);
  const svg = signal(true);
  const design = signal({ id: "labels" });
  return { shown, svg, design, options: exportOptions(shown, () => design().id, { svg, cricut: signal(true) }) };
}

test("the chosen format is always one that is offered", () => {
  const { shown, svg, options } = menuFor(CARD);
  expect([options.formats(), options.format()]).toEqual([["pdf", "png", "jpeg", "svg", "cricut"], "pdf"]);
  options.format.set("svg");
  svg.set(false);
  expect(options.format()).toBe("pdf");
  options.format.set("jpeg");
  shown.set({ ...CARD, motion: { seconds: 5, music: null } });
  expect([options.formats(), options.choice()]).toEqual([["video"], { format: "video", audio: true }]);
});

test("a choice tells only what differs from the usual", () => {
  const { options } = menuFor(CARD);
  expect(options.choice()).toEqual({ format: "pdf" });
  options.pages.set(" 1-3, 5 ");
  options.bleed.set(true);
  options.cropMarks.set(true);
  options.background.set(false);
  options.paperId.set("letter");
  options.transparent.set(true);
  expect(options.choice()).toEqual({ format: "pdf", pages: "1-3, 5", bleed: true, cropMarks: true, background: false, paper: "letter", multiple: false });
  options.format.set("png");
  expect(options.choice()).toEqual({ format: "png", pages: "1-3, 5", dpi: 300, transparent: true });
  options.format.set("jpeg");
  options.pages.set("  ");
  expect(options.choice()).toEqual({ format: "jpeg", dpi: 300 });
  options.format.set("cricut");
  expect(options.choice()).toEqual({ format: "cricut", mode: "print" });
});

test("pages named for one design aren't those of the next, nor of the one that is left", () => {
  const { shown, design, options } = menuFor({ ...CARD, pageCount: 2 });
  options.pages.set("2");
  design.set({ id: "labels" });
  expect(options.choice()).toEqual({ format: "pdf", pages: "2" });
  design.set({ id: "post" });
  expect(options.choice()).toEqual({ format: "pdf" });
  options.pages.set("2");
  shown.set(CARD);
  expect(options.choice()).toEqual({ format: "pdf" });
});

test("a design without a print size is measured in pixels", () => {
  const { options } = menuFor(POST);
  options.format.set("png");
  expect(options.resolutions().map(({ label }) => label)).toEqual(["1× — 1200 px wide", "2× — 2400 px wide", "3× — 3600 px wide"]);
  expect(options.choice()).toEqual({ format: "png", scale: 2 });
  expect([options.inches(), options.papers()]).toEqual([{ width: 12.5, height: 12.5 }, []]);
});

test.each([
  ["Mug", { width: 500, height: 207 }, { width: 2700, height: 1119 }, ["1× — 500 px wide", "2× — 1000 px wide", "3× — 1500 px wide", "Full size — 2700 px wide"]],
  ["Slide", { width: 960, height: 540 }, { width: 1920, height: 1080 }, ["1× — 960 px wide", "Full size — 1920 px wide", "3× — 2880 px wide"]],
])("%s is exported in the pixels that it was made for, unless one chooses others", (_, canvas, full, labels) => {
  const { options, shown } = menuFor({ ...POST, ...canvas, full });
  options.format.set("png");
  expect(options.resolutions().map(({ label }) => label)).toEqual(labels);
  expect([options.resolution(), options.choice()]).toMatchObject([full, { format: "png", fullSize: true }]);
  options.level.set(labels.length - 1);
  shown.set(CARD);
  expect(options.choice()).toEqual({ format: "png", dpi: 300 });
});

test("a chosen resolution stays for designs that offer the same ones, and for no others", () => {
  const { options, shown } = menuFor(POST);
  options.format.set("png");
  const after = (next: Partial<ExportSize>) => {
    shown.set(POST);
    options.level.set(0);
    shown.set({ ...POST, ...next });
    return options.choice();
  };
  expect(after({ width: 300, height: 600 })).toEqual({ format: "png", scale: 1 });
  expect(after({ width: 540, height: 960, full: { width: 1080, height: 1920 } })).toEqual({ format: "png", fullSize: true });
  expect(after(CARD)).toEqual({ format: "png", dpi: 300 });
});

test.each([
  ["Backdrop", { inches: { width: 80, height: 60 } }, { dpi: 150 }],
  ["Banner", { inches: { width: 61, height: 61 } }, { dpi: 150 }],
  ["Wall", { inches: { width: 200, height: 100 } }, { dpi: 150 }],
  ["Board", { width: 500, height: 500, full: { width: 20000, height: 20000 } }, { scale: 3 }],
])("%s is first offered at a size that can be drawn, if there is one", (_, size, as) => {
  const { options } = menuFor({ ...POST, ...size });
  options.format.set("png");
  expect(options.choice()).toEqual({ format: "png", ...as });
});

test("papers and notes follow the bleed and the marks", () => {
  const { options, shown } = menuFor(CARD);
  const papers = () => options.papers().map(({ id }) => id);
  expect(papers()).toEqual(["letter", "legal", "ledger", "a4"]);
  options.paperId.set("letter");
  expect([options.perSheet(), options.sheetNote()]).toEqual([2, "One per sheet, centred — up to 2 fit"]);
  options.multiple.set(true);
  expect(options.sheetNote()).toBe("1 × 2 = 2 per sheet, turned a quarter turn, centred with even gaps");

  shown.set({ ...CARD, inches: { width: 8.5, height: 11 } });
  expect([papers(), options.perSheet()]).toEqual([["letter", "legal", "ledger"], 1]);
  options.bleed.set(true);
  expect([papers(), options.perSheet(), options.sheetNote()]).toEqual([["ledger"], 0, "The design does not fit on this page size."]);
  expect(options.choice()).toMatchObject({ paper: "letter" });
});

test.each([
  [describePixels({ width: 20000, height: 10 }), "20000 × 10 px"],
  [describePixels({ width: 10, height: 20001 }), "10 × 20001 px — too large"],
  [describeVideo({ width: 540, height: 960 }), "1080 × 1920 px"],
  [describeVideo({ width: 1081, height: 1201 }), "1082 × 1202 px"],
])("%s", (told, expected) => {
  expect(told).toBe(expected);
});
