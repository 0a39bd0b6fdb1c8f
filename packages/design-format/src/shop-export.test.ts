import { describe, expect, test } from "vitest";
import { musicUrl, normaliseOrvaneDesign, ORVANE_CDN } from "./shop-export";

test("a shop design becomes a document with only the keys the app knows", () => {
  const elements = [{ type: "textbox", zunName: "Title" }];
  const raw = {
    _id: "x1",
    name: "Party",
    canvas_width: 750,
    canvas_height: 1050,
    width: 5,
    height: 7,
    unit: "in",
    type: "video",
    type_design: "card",
    bleed: 1,
    bleed_value: "0.125",
    pages: [
      { _id: "p", page_num: 1, elements, background: "#fff", backgroundImage: null, effect: "", time: 0 },
      { page_num: 2, elements: null, background: null, backgroundImage: null, effect: "effect2", time: "4" },
    ],
    grid: { unit: "in", v: [{ value: 1 }, "12.345", "none"], h: [{ value: 2 }] },
    music: { url: "/songs/a.mp3", type: "audio/mpeg", total_time: "61.5", start_time: 0 },
  };
  expect(normaliseOrvaneDesign(raw, "export")).toEqual({
    name: "Party",
    width: 750,
    height: 1050,
    unit: "px",
    dpi: 300,
    bleed: true,
    bleed_value: 0.125,
    pages: [
      { page_num: 1, elements, background: "#fff", backgroundImage: null },
      { page_num: 2, elements: [], background: null, backgroundImage: null, effect: "effect2", time: 4 },
    ],
    print: { width: 5, height: 7, unit: "in" },
    type: "card",
    video: true,
    grid: { v: [150, 12.35], h: [300], unit: "in" },
    music: { url: `${ORVANE_CDN}/songs/a.mp3`, mime_type: "audio/mpeg", total_time: 61.5 },
    sizeSource: "canvas_width",
  });
});

describe("the canvas size and print size come from what the record gives", () => {
  const picture = { width: 1000, height: 1400, scaleX: 0.75, scaleY: 0.75 };
  const element = { left: 10.2, width: 100, scaleX: 2, top: 5, height: 40 };
  const inches = { width: 5, height: 7, unit: "in" };
  test.each([
    [{ ...inches, pages: [] }, 1500, 2100, "physical", inches],
    [{ ...inches, pages: [{}, { backgroundImage: picture }] }, 750, 1050, "backgroundImage", inches],
    [{ ...inches, unit: "px", pages: [{ elements: [element] }] }, 211, 45, "elementBounds", undefined],
    [{ width: 612, height: 792, format: "pdf", pages: [] }, 800, 600, "elementBounds", { width: 8.5, height: 11, unit: "in" }],
    [{ ...inches, unit: "furlong", pages: [] }, 800, 600, "elementBounds", undefined],
  ])("%o", (raw, width, height, sizeSource, print) => {
    const doc = normaliseOrvaneDesign(raw);
    expect(doc).toMatchObject({ name: "Untitled", width, height, sizeSource });
    expect(doc.print).toEqual(print);
  });
});

test("a record may arrive in a list, or as the bare list of its pages", () => {
  expect(normaliseOrvaneDesign([{ name: "A", pages: [{ page_num: 1 }] }])).toMatchObject({ name: "A", pages: [{ page_num: 1 }] });
  expect(normaliseOrvaneDesign([{ page_num: 1 }, { page_num: 2 }], "B")).toMatchObject({ name: "B", pages: [{ page_num: 1 }, { page_num: 2 }] });
  expect(() => normaliseOrvaneDesign({ pages: [null] })).toThrow("Page 1 of the design cannot be read.");
});

test.each([
  [{ url_full: " https://a.test/b.mp3 ", url: "c.mp3" }, "https://a.test/b.mp3"],
  [{ url: "//a.test/b.mp3" }, "//a.test/b.mp3"],
  [{ url: "b.mp3" }, `${ORVANE_CDN}/b.mp3`],
  [{ url: " " }, undefined],
  ["b.mp3", undefined],
])("the soundtrack %o is at %s", (music, url) => {
  expect(musicUrl(music)).toBe(url);
});
