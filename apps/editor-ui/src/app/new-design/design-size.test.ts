/*
 * Pins down the arithmetic of a new design's size: the pixels that are printed, the canvas that is
 * edited and the files that come out. Sizes are chosen by preset label, so the expected numbers
 * depend on the preset list. The last table covers the search through that list.
 */
import { expect, test } from "vitest";
import { designSize } from "./design-size";
import { matchCount, presetGroups } from "./preset-filter";
import { PRESETS } from "./size-presets";

/**
 * The position travels as text, as choosePreset expects. A label that isn't in the list gives
 * "-1", which choosePreset ignores, so the first preset would stay chosen.
 */
const indexOf = (label: string) => String(PRESETS.findIndex((preset) => preset.label === label));

// The columns are label, printed pixels, canvas and files; a row without the last expects null.
// The backdrop is 80 × 60 in at its own 150 dpi, hence 12000 × 9000.
test.each([
  ["Invitation 5 × 7 in", { w: 1500, h: 2100 }, { width: 750, height: 1050 }],
  ["Folded card 4.25 × 5.5 in", { w: 1275, h: 1650 }, { width: 386, height: 500 }],
  ["Backdrop 80 × 60 in", { w: 12000, h: 9000 }, { width: 1500, height: 1125 }],
  ["Mug wrap 2700 × 1119 px", { w: 2700, h: 1119 }, { width: 500, height: 207 }, { width: 2700, height: 1119 }],
  ["Story 1080 × 1920", { w: 1080, h: 1920 }, { width: 540, height: 960 }, { width: 1080, height: 1920 }],
  ["Pin 1000 × 1500 px", { w: 1000, h: 1500 }, { width: 1000, height: 1500 }],
])("%s has its print size, its canvas, and larger files where the canvas is smaller", (label, pixels, canvas, files?) => {
  const size = designSize();
  size.choosePreset(indexOf(label));
  expect([size.pixels(), size.canvas(), size.files(), size.valid()]).toEqual([pixels, canvas, files ?? null, true]);
});

test("a resolution stays when the next size has none, and can make a size too large", () => {
  const size = designSize();
  size.choosePreset(indexOf("Backdrop 80 × 60 in"));
  // 80 in at 300 dpi are 24000 pixels, which is over the limit for a side.
  size.dpi.set(300);
  expect(size.valid()).toBe(false);
  size.dpi.set(150);
  size.choosePreset(indexOf("Card 5 × 7 in"));
  expect([size.dpi(), size.valid()]).toEqual([150, true]);
});

test("a video takes a screen's size and finds its preset", () => {
  const size = designSize();
  const preset = () => PRESETS[size.presetIndex()]?.label;
  // The first preset is in inches, so turning video on replaces it with 1080 × 1920 px.
  size.setVideo(true);
  expect([preset(), size.unit()]).toEqual(["Story 1080 × 1920", "px"]);
  size.setVideo(false);
  expect(preset()).toBe("Story 1080 × 1920 px");
  size.choosePreset(indexOf("Thumbnail 1280 × 720 px"));
  size.setVideo(true);
  // No video preset measures 1280 × 720, so the size stays and the index becomes -1, which has no
  // label.
  expect([preset(), size.width()]).toEqual([undefined, 1280]);
});

test("the design is asked for in canvas pixels, with its print size", () => {
  const size = designSize();
  expect(size.request("  ")).toEqual({ name: "Untitled design", width: 750, height: 1050, unit: "px", dpi: 300, print: { width: 5, height: 7, unit: "in" } });
  size.choosePreset(indexOf("Square 1080 × 1080"));
  expect(size.request("Clip")).toEqual({ name: "Clip", width: 540, height: 540, unit: "px", dpi: 300, video: true });
  size.choosePreset(indexOf("Mug wrap 2700 × 1119 px"));
  expect(size.request("Mug")).toMatchObject({ width: 500, height: 207, print: { width: 2700, height: 1119, unit: "px" } });
  size.choosePreset(indexOf("Pin 1000 × 1500 px"));
  expect(size.request("Pin")).not.toHaveProperty("print");
});

test.each([
  ["5 X 7", 2, "Invitation 5 × 7 in, Card 5 × 7 in"],
  [" CARDS & paper ", 11, ""],
  ["nothing such", 0, "Invitation 5 × 7 in"],
])("%j finds %i sizes, and the chosen one stays listed", (query, count, listed) => {
  expect(matchCount(query)).toBe(count);
  const labels = presetGroups(query, 0).flatMap(({ items }) => items.map(({ p }) => p.label));
  if (listed) expect(labels.join(", ")).toBe(listed);
  else expect(labels).toHaveLength(count + 1);
});
