import { expect, test } from "vitest";
import { alignBoxes, scaleToFit, spaceCentres, spaceEvenly, type Edge } from "./boxes";

const row = (...spans: [left: number, width: number][]) => spans.map(([left, width]) => ({ left, width, top: left * 2, height: width }));

test.each<[Edge, { x: number; y: number }]>([
  ["left", { x: -50, y: 0 }],
  ["center", { x: -25, y: 0 }],
  ["right", { x: 0, y: 0 }],
  ["top", { x: 0, y: -100 }],
  ["middle", { x: 0, y: -50 }],
  ["bottom", { x: 0, y: 0 }],
])("aligns to the common %s", (edge, move) => {
  expect(alignBoxes(row([0, 20], [50, 20]), edge)[1]).toEqual(move);
});

test("spaces by equal gaps, in the order in which the boxes stand", () => {
  // From 0 to 130 with 50 taken: two gaps of 40.
  expect(spaceEvenly(row([100, 30], [0, 10], [20, 10]), "horizontal").map(({ x }) => x)).toEqual([0, 0, 30]);
  expect(spaceEvenly(row([0, 10], [20, 10]), "horizontal").map(({ x }) => x)).toEqual([0, 0]);
});

test("spaces centres by equal steps", () => {
  expect(spaceCentres(row([-5, 10], [5, 10], [80, 40]), "horizontal").map(({ x }) => x)).toEqual([0, 40, 0]);
});

test.each([
  ["a photo fills a page of its own shape, rounded", { width: 683, height: 883 }, { width: 386, height: 500 }, 500 / 883],
  ["a small drawing keeps its sides on a page that is nearly square", { width: 24, height: 24 }, { width: 1050, height: 1075 }, 1050 / 24],
])("%s", (_name, picture, page, scale) => {
  expect(scaleToFit(picture, page)).toBe(scale);
});
