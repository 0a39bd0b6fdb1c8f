import { expect, test } from "vitest";
import { PAPER_SIZES, planSheet, type SheetPlan } from "./paper";

const LETTER = PAPER_SIZES[0]!;
const CARD = { width: 5, height: 7 };
const PRESS = { bleed: 0.125, marks: 0.25 };

test("without a paper the sheet is the design with its margins", () => {
  expect(planSheet(CARD, null, PRESS)).toEqual({
    sheet: { width: 5.75, height: 7.75 },
    cell: { width: 5.25, height: 7.25 },
    centres: [{ x: 2.875, y: 3.875 }],
    rotated: false,
    columns: 1,
    rows: 1,
  });
  expect(planSheet({ width: 0.1, height: 2 }, null, { multiple: true })?.centres).toHaveLength(1);
});

test("a single copy stands centred and turns only when it must", () => {
  expect(planSheet(CARD, LETTER)).toMatchObject({ rotated: false, centres: [{ x: 4.25, y: 5.5 }] });
  expect(planSheet({ width: 10, height: 4 }, LETTER)).toMatchObject({ rotated: true, centres: [{ x: 4.25, y: 5.5 }] });
  expect(planSheet({ width: 8.5, height: 11 }, LETTER)).not.toBeNull();
  expect(planSheet({ width: 8.5, height: 11 }, LETTER, PRESS)).toBeNull();
});

test("an A4 sheet holds two A5 pages, whose sides are rounded to hundredths of an inch", () => {
  const a4 = PAPER_SIZES.find(({ id }) => id === "a4")!;
  expect(planSheet({ width: 5.83, height: 8.27 }, a4, { multiple: true })).toMatchObject({ columns: 1, rows: 2, rotated: true });
});

test.each([
  ["plain cards", CARD, {}, { columns: 1, rows: 2, rotated: true }],
  ["cards with bleed and marks", CARD, PRESS, { columns: 1, rows: 2, rotated: true }],
  ["business cards", { width: 3.5, height: 2 }, PRESS, { columns: 2, rows: 4, rotated: false }],
  ["stickers without bleed", { width: 2, height: 2 }, { marks: 0.25 }, { columns: 3, rows: 4, rotated: false }],
])("several copies share a sheet: %s", (_, size, options, layout) => {
  const plan = planSheet(size, LETTER, { ...options, multiple: true });
  expect(plan).toMatchObject(layout);
  expectRoom(plan!, options);
});

/** Every copy lies wholly on the sheet, and no trim mark reaches a neighbour's artwork. */
function expectRoom(plan: SheetPlan, { bleed = 0, marks = 0 }: { bleed?: number; marks?: number }): void {
  const { width, height } = plan.rotated ? { width: plan.cell.height, height: plan.cell.width } : plan.cell;
  const check = (positions: number[], copy: number, length: number): void => {
    const distinct = [...new Set(positions)].sort((a, b) => a - b);
    expect(distinct[0]! - copy / 2).toBeGreaterThan(0);
    expect(distinct.at(-1)! + copy / 2).toBeLessThan(length);
    distinct.slice(1).forEach((at, index) => expect(at - distinct[index]! - copy + bleed).toBeGreaterThanOrEqual(marks));
  };
  check(plan.centres.map((centre) => centre.x), width, plan.sheet.width);
  check(plan.centres.map((centre) => centre.y), height, plan.sheet.height);
}
