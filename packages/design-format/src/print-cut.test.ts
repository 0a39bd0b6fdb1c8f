import { expect, test } from "vitest";
import { describePrintThenCut, printCutFit } from "./print-cut";

test.each([
  [5, 7, true, "Letter", "5.00 × 7.00 in — fits a sheet of Letter."],
  [9.94, 7.55, true, "Letter", "9.94 × 7.55 in — fits a sheet of Letter."],
  [11, 14, true, "larger paper", "11.00 × 14.00 in — too big for Letter (7.55 × 9.94 in printable); needs larger paper."],
  [20, 30, false, null, "20.00 × 30.00 in — larger than a Cricut can Print then Cut (11.7 × 16.5 in at most)."],
])("%d × %d in", (width, height, fits, paper, words) => {
  expect(printCutFit({ width, height })).toMatchObject({ fits, paper });
  expect(describePrintThenCut({ width, height })).toBe(words);
});

test("a picture that needs more than a Letter sheet says why", () => {
  expect([{ width: 11, height: 14 }, { width: 20, height: 30 }, null].map((inches) => printCutFit(inches)?.note)).toEqual([
    "At 11.00 × 14.00 in this is past what fits on Letter (7.55 × 9.94 in, the rest of the sheet holding the machine's registration marks). Print it on larger paper.",
    "At 20.00 × 30.00 in this is larger than a Cricut can Print then Cut (11.7 × 16.5 in at most).",
    undefined,
  ]);
});
