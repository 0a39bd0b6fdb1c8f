/*
 * Checks parsePageRange on four pages: which indexes, counted from 0, a text selects, and which
 * texts throw.
 */
import { expect, test } from "vitest";
import { parsePageRange } from "./page-range";

// Repeated pages count once, reversed ranges are turned round, and numbers beyond the design are
// ignored.
test.each([
  [undefined, [0, 1, 2, 3]],
  ["  ", [0, 1, 2, 3]],
  ["3, 1 ,1", [0, 2]],
  ["4-2", [1, 2, 3]],
  ["0,2 - 9999999999999", [1, 2, 3]],
])("%j of four pages", (text, pages) => {
  expect(parsePageRange(text, 4)).toEqual(pages);
});

test.each([
  ["1,", '"" is not a page or a range like 2-4'],
  [" x ,1", '"x" is not a page or a range like 2-4'],
  ["9", 'No pages in "9": the design has 4'],
])("%j is refused", (text, message) => {
  expect(() => parsePageRange(text, 4)).toThrow(message);
});
