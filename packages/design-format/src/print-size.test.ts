import { describe, expect, test } from "vitest";
import { canvasSizeFor } from "./canvas-size";
import type { PrintSize } from "./document";
import { pdfPageInches, printInches, rasterScaleForDpi } from "./print-size";

test.each([
  [{ width: 5, height: 7, unit: "in" }, { width: 5, height: 7 }],
  [{ width: 12.7, height: 17.78, unit: "cm" }, { width: 5, height: 7 }],
  [{ width: 5, height: 7, unit: "px" }, null],
  [{ width: 5, height: 7, unit: "constructor" }, null],
  [{ width: 0, height: 7, unit: "in" }, null],
  [undefined, null],
])("%o prints at %o inches", (print, inches) => {
  expect(printInches({ print: print as PrintSize | undefined })).toEqual(inches);
});

test("export sizes follow the print size, else 96 pixels to the inch", () => {
  expect(pdfPageInches({ width: 1275, height: 1650 })).toEqual({ width: 13.28125, height: 17.1875 });
  const card = { width: 750, height: 1050, print: { width: 5, height: 7, unit: "in" as const } };
  expect(rasterScaleForDpi(card, 300)).toBe(2);
  expect(rasterScaleForDpi(card, 0)).toBeNull();
  expect(rasterScaleForDpi({ ...card, width: 0 }, 300)).toBeNull();
  expect(rasterScaleForDpi({ width: 750 }, 300)).toBeNull();
});

describe("the editing canvas", () => {
  test.each([
    [5, 7, "in", 300, false, 750, 1050],
    [8.5, 11, "in", 300, false, 1275, 1650],
    [8.5, 14, "in", 300, false, 1275, 2100],
    [11, 17, "in", 300, false, 1100, 1700],
    [8.5, 11, "in", 150, false, 386, 500],
    [21, 29.7, "cm", 300, false, 354, 500],
    [4000, 3000, "px", 300, false, 1000, 750],
    [1080, 1080, "px", 300, false, 1080, 1080],
    [1080, 1920, "px", 300, true, 540, 960],
  ])("of %d × %d %s at %d dpi (video: %s) is %d × %d", (width, height, unit, dpi, isVideo, canvasWidth, canvasHeight) => {
    expect(canvasSizeFor(width, height, unit, dpi, isVideo)).toEqual({ width: canvasWidth, height: canvasHeight });
  });
});
