/*
 * Pins down which documents count as videos, how long their pages play and at what size they are
 * filmed.
 */
import { expect, test } from "vitest";
import type { DesignDocument } from "./document";
import { filmSize, isVideoDesign, pageSeconds, timelineSeconds } from "./video";

const page = { page_num: 1, elements: [], background: null };
const clip = { type: "image", videoSrc: "a.mp4" };

// A flag that is set outweighs everything else, and clips are looked for only among a page's
// direct elements.
test.each<[string, Partial<DesignDocument> | null, boolean]>([
  ["nothing", null, false],
  ["a flag that says no, in spite of music", { video: false, music: { url: "a" } }, false],
  ["an effect on the third page", { pages: [page, page, { ...page, effect: "effect2" }] }, true],
  ["a clip on a page", { pages: [{ ...page, elements: [clip] }] }, true],
  ["a clip inside a group", { pages: [{ ...page, elements: [{ type: "group", objects: [clip] }] }], music: null }, false],
])("a document with %s", (_, doc, expected) => {
  expect(isVideoDesign(doc)).toBe(expected);
});

test("pages play for three seconds unless they say otherwise", () => {
  const times = [undefined, 0, -2, "x", 3.3, "4", 3.3, 3.3] as number[];
  expect(times.map((time) => pageSeconds({ time }))).toEqual([3, 3, 3, 3, 3.3, 4, 3.3, 3.3]);
  // Four unusable times count 3 seconds each, so the sum is 12 + 3 × 3.3 + 4 = 25.9.
  expect(timelineSeconds({ pages: times.map((time) => ({ ...page, time })) })).toBe(25.9);
});

// For 1000 by 1501 the factor is 1.08; the height of 1621.08 goes to the nearest even number,
// 1622.
test.each([
  [[1080, 1080], [1080, 1080]], [[540, 960], [1080, 1920]], [[1920, 1080], [1920, 1080]], [[1000, 1501], [1080, 1622]], [[750, 1050], [1080, 1512]],
] as const)("a canvas of %j is filmed at %j", ([width, height], [w, h]) => {
  expect(filmSize({ width, height })).toEqual({ width: w, height: h });
});
