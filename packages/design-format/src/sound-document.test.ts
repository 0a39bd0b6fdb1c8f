/*
 * Checks that soundDocument leaves an intact document equal to its input, and that it converts or
 * drops the broken parts of a damaged one.
 */
import { expect, test } from "vitest";
import type { DesignDocument } from "./document";
import { soundDocument } from "./sound-document";

test("a damaged document keeps what can be read, a sound one everything", () => {
  const sound = { name: "Card", width: 500, height: 700, unit: "px", dpi: 300, pages: [{ page_num: 1, elements: [{ type: "rect" }], background: null }], grid: { v: [5], h: [], unit: "px" } };
  expect(soundDocument(sound)).toEqual(sound);
  // The null guide has to go, although Number(null) would make it 0, while "7" stays as 7.
  const damaged = { ...sound, width: "500", pages: [null, { page_num: 1, elements: [null, 5, { type: "rect" }], background: null }, { elements: {} }], grid: { v: "x", h: [null, "7", "x"] } };
  expect(soundDocument(damaged as unknown as DesignDocument)).toMatchObject({ width: 500, pages: [{ elements: [{ type: "rect" }] }, { elements: [] }], grid: { v: [], h: [7] } });
});
