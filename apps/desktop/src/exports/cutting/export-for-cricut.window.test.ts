/*
 * Exports small designs through exportForCricut with a real studio, and checks both the answer and
 * the written files. In "cut" mode the SVG text shows what became a shape and which problems are
 * reported; in "print" mode the PNG shows size and transparency. The tests write to one studio
 * folder under the name "card", so a test has to read its files before a later export replaces
 * them.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";
import type { ElementRecord } from "@wenucraft/design-format";
import { PNG } from "pngjs";
import { afterAll, beforeAll, expect, test } from "vitest";
import { documentOf } from "../../../tests/designs";
import { type ExportStudio, openStudio, pageForm } from "../../../tests/exporting";
import type { CricutJob } from "../exporters";
import { exportForCricut } from "./export-for-cricut";

const FONT = "zunFont0123456789abcdef01234567";

let studio: ExportStudio;
let fontUrls: Record<string, string>;
beforeAll(async () => {
  studio = await openStudio();
  // Families listed in fontUrls are the ones whose text is turned into outlines. The font comes
  // from an installed package, so the test doesn't depend on the fonts of the system.
  fontUrls = { [FONT]: studio.store("font.woff", readFileSync(createRequire(import.meta.url).resolve("@fontsource/great-vibes/files/great-vibes-latin-400-normal.woff"))) };
});
afterAll(() => studio.close());

const box = { type: "rect", left: 40, top: 40, width: 120, height: 80, strokeWidth: 0, fill: "#cc2222" };
const word = { type: "textbox", text: "Cut me", fontFamily: FONT, left: 40, top: 160, width: 300, fontSize: 48, fill: "#1155cc", strokeWidth: 0 };
/**
 * With no fill and a black stroke, this is the outline that the report complains about.
 */
const ring = { type: "circle", radius: 30, left: 200, top: 200, fill: "", stroke: "#000000", strokeWidth: 4 };
const gradient = { type: "linear", gradientUnits: "pixels", coords: { x1: 0, y1: 0, x2: 90, y2: 0 }, colorStops: [{ offset: 0, color: "#ffcc00" }, { offset: 1, color: "#cc0066" }] };

function prepare(pages: ElementRecord[][], mode: CricutJob["mode"], more = {}) {
  // `more` is spread last, so a test can replace the canvas size or the pages themselves.
  const doc = pageForm(documentOf("Card", pages, { width: 750, height: 1050, ...more }), { fontUrls });
  return exportForCricut({ ...studio, doc, outDir: studio.folder, baseName: "card", mode });
}

test("a filled shape and two words in a library font are ready to cut, without a rectangle for the white page", async () => {
  const result = await prepare([[box, word]], "cut");
  const svg = readFileSync(join(studio.folder, "card.svg"), "utf8");
  // "Cut me" gives one path for each of its two words, while the box stays a rect and isn't among
  // the paths. Without a print size there are no inches.
  expect(result).toMatchObject({ files: [join(studio.folder, "card.svg")], ok: true, problems: [], paths: 2, inches: null });
  // The one rect is the box. A second would be the white page, which is left out before drawing.
  expect(svg.match(/<rect/g)).toHaveLength(1);
  expect(svg).not.toContain("<text");
});

test("each letter of an arched word, and a stretched shape, is cut once, with its fill, whatever outlines and shadows they have", async () => {
  const outlined = { stroke: "#000000", strokeWidth: 4, strokeUniform: true, paintFirst: "stroke", zunStyles: { strokeLayers: [{ color: "#ff0000", width: 9 }], shadowLayers: [{ color: "#0000ff", x: 5, y: 5, blur: 0 }] } };
  const arched = { ...word, ...outlined, type: "curvedText", text: "Party", radius: 150, spacing: 0 };
  const triangle = { ...outlined, type: "path", path: [["M", 0, 0], ["L", 40, 0], ["L", 20, 30], ["Z"]], left: 40, top: 400, scaleX: 3, scaleY: 2, fill: "#cc2222" };
  // Five letters of "Party" and the triangle make 6 paths. Had the stroke layers or shadows been
  // drawn as well, there would be more.
  expect(await prepare([[arched, triangle]], "cut")).toMatchObject({ ok: true, problems: [], paths: 6 });
});

test("each thing that can't be cut is named with its file; a coloured page may be the card", async () => {
  const photo = { type: "image", src: studio.store("photo.png", PNG.sync.write(new PNG({ width: 60, height: 60 }))), left: 100, top: 250, width: 60, height: 60 };
  // The second page holds one example each of a picture, a gradient, an empty outline and a text
  // whose font has no file here.
  const pages = [[box], [photo, { ...box, fill: gradient }, ring, { ...word, fontFamily: "Arial" }]];
  // The first page is green and the second white, so just the first keeps its background.
  const result = await prepare(pages, "cut", { pages: pages.map((elements, index) => ({ page_num: index + 1, elements, background: index ? "#ffffff" : "#00aa44" })) });
  expect(result.ok).toBe(false);
  // The order is that of the report's rules, not that of the elements on the page.
  expect(result.problems.map(({ kind, file }) => `${kind} ${file}`)).toEqual(["image card-p2.svg", "gradient card-p2.svg", "stroke card-p2.svg", "text card-p2.svg"]);
  // The green page and the box on it.
  expect(readFileSync(join(studio.folder, "card-p1.svg"), "utf8").match(/<rect/g)).toHaveLength(2);
});

// Print sizes in inches are drawn at 300 dots per inch: 5 by 7 gives 1500 by 2100. A design that
// is too large to print and cut is still written at full size, and the answer says that it doesn't
// fit.
test.each([
  [{ width: 5, height: 7, unit: "in" }, [1500, 2100], { ok: true, problems: [], fit: { fits: true } }],
  [{ width: 20, height: 28, unit: "in" }, [6000, 8400], { ok: false, problems: [{ kind: "size" }], fit: { fits: false } }],
  [undefined, [750, 1050], { ok: true, problems: [], fit: null }],
  [{ width: 1500, height: 2101, unit: "px" }, [1500, 2101], { ok: true, inches: null, fit: null }],
])("a picture to print and cut, of a design printed at %j", async (print, size, expected) => {
  expect(await prepare([[box]], "print", { print })).toMatchObject(expected);
  const png = PNG.sync.read(readFileSync(join(studio.folder, "card.png")));
  // Byte 3 is the opacity of the top left pixel. The box begins at 40, 40, so 0 there means that
  // the page itself was left transparent.
  expect([[png.width, png.height], png.data[3]]).toEqual([size, 0]);
});
