/// <reference types="vite/client" />
import heebo from "@expo-google-fonts/heebo/400Regular/Heebo_400Regular.ttf?url";
import inter from "@fontsource-variable/inter/files/inter-latin-opsz-normal.woff2?url";
import vibes from "@fontsource/great-vibes/files/great-vibes-latin-400-normal.woff?url";
import boldItalic from "@fontsource/playfair-display/files/playfair-display-latin-700-italic.woff?url";
import { beforeAll, expect, test, vi } from "vitest";
import { difference, drawPage, pixelsOf } from "../testing";
import { toSVG } from "../to-svg";
import { outlineOf } from "./glyphs";
import { prepareOutlines, readableFont } from "./outline-fonts";
import { textToShapes } from "./text-to-shapes";

const FONTS = { Vibes: vibes, Heebo: heebo, BoldItalic: boldItalic, Inter: inter };

beforeAll(async () => {
  for (const [family, url] of Object.entries(FONTS)) document.fonts.add(await new FontFace(family, `url(${url})`).load());
  globalThis.fontsLoaded = { Vibes: true, Heebo: true, BoldItalic: true, Inter: true };
});

const text = { type: "textbox", text: "Añ fi", left: 20, top: 40, width: 170, fontSize: 60, fontFamily: "Vibes, sans-serif", strokeWidth: 0, fill: "navy" };
const inRing = { type: "textPath", text: "HHHHHH", left: 100, top: 100, originX: "center", originY: "center", fontFamily: "Inter", fontWeight: "bold", pathAlign: "center", path: { type: "path", path: [["M", 0, 50], ["A", 50, 50, 0, 1, 1, 1, 50]], fill: "", stroke: "" }, fill: { type: "linear", gradientUnits: "pixels", coords: { x1: 0, y1: -90, x2: 0, y2: 90 }, colorStops: [{ offset: 0, color: "gold" }, { offset: 1, color: "navy" }] } };
const write = () => toSVG(undefined, 0, true);

test.each<[string, object]>([
  ["plain", {}],
  ["bold", { fontWeight: "bold" }],
  ["italic", { fontStyle: "italic" }],
  ["bold and italic in a font that is both", { fontFamily: "BoldItalic", fontWeight: "bold", fontStyle: "italic" }],
  ["bold in a variable font, whose letters have other forms when they are large", { fontFamily: "Inter", text: "Raging", fontWeight: "bold", fontSize: 50 }],
  ["underlined, a word in its own colour", { text: "a b c", underline: true, linethrough: true, styles: { 0: { 2: { fill: "red" } } } }],
  ["in two colours and sizes", { styles: { 0: { 0: { fill: "red", fontSize: 80 } } } }],
  ["letters and a space that the font lacks", { text: "a Ωж\u2003b", fontSize: 50 }],
  ["along a path", { type: "textPath", text: "around", fontSize: 40, pathAlign: "center", path: { type: "path", path: [["M", -70, 40], ["Q", 0, -60, 70, 40]], fill: "", stroke: "" } }],
  ["round a circle, in a gradient", inRing],
  ["a Hebrew line with a year, a word in Latin and brackets", { text: "קיץ (2025) abc של", fontFamily: "Heebo", left: 5, width: 190, fontSize: 24 }],
  ["Hebrew in two colours", { text: "חג שמח 12:30", fontFamily: "Heebo", fontSize: 28, styles: { 0: { 3: { fill: "red" }, 4: { fill: "red" } } } }],
  ["coloured brackets between Hebrew words, in a line that begins in English", { text: "a של (שבע)", fontFamily: "Heebo", fontSize: 34, left: 5, width: 190, styles: { 0: { 5: { fill: "red" }, 9: { fill: "red" } } } }],
  ["Hebrew that begins at the right", { text: "שנת 2025!", fontFamily: "Heebo", fontSize: 28, direction: "rtl" }],
  ["further outlines", { zunStyles: { strokeLayers: [{ color: "#ff0000", width: 6 }] } }],
])("text becomes shapes that look like it: %s", async (name, settings) => {
  expect(await prepareOutlines(FONTS)).toEqual(Object.keys(FONTS).map((family) => ({ family, ok: true })));
  const canvas = await drawPage([{ ...text, ...settings }]);
  const svg = write();
  expect(svg).toContain("<path");
  expect(svg.match(/<text/g) ?? []).toHaveLength(/lacks/.test(name) ? 1 : 0);
  expect(difference(canvas.getContext().getImageData(0, 0, 200, 200), await pixelsOf(svg, 200, 200))).toBeLessThan(6);
});

test("a gradient on letters with vowel signs, round a circle, is printed as on the board", async () => {
  await prepareOutlines(FONTS);
  const canvas = await drawPage([{ ...text, ...inRing, text: "שָׁשָׁשָׁשָׁשָׁ", fontFamily: "Heebo" }]);
  const printed = await pixelsOf(toSVG(undefined, 0, false, true, "print"), 200, 200);
  expect(difference(canvas.getContext().getImageData(0, 0, 200, 200), printed)).toBeLessThan(6);
});

test("a text whose font can't be read becomes a picture, and stays text in a group", async () => {
  expect(await prepareOutlines({ Vibes: "/lost.woff" })).toEqual([{ family: "Vibes", ok: false }]);
  await drawPage([text, { type: "group", left: 0, top: 0, width: 200, height: 200, objects: [text] }]);
  const svg = write();
  expect(svg.match(/<image/g)).toHaveLength(1);
  expect(svg.match(/<text/g)).toHaveLength(1);
});

test.each([
  ["pictures, such as coloured emoji,", { glyf: "none" }],
  ["letters in several colours", { GSUB: "COLR", GPOS: "CPAL" }],
])("a font of %s can't be read", async (_, tables) => {
  const bytes = new Uint8Array(await (await fetch(heebo)).arrayBuffer());
  const names = new TextDecoder("latin1").decode(bytes);
  for (const [name, other] of Object.entries(tables)) bytes.set(new TextEncoder().encode(other), names.indexOf(name));
  expect(await prepareOutlines({ Heebo: URL.createObjectURL(new Blob([bytes])) })).toEqual([{ family: "Heebo", ok: false }]);
});

test("words that would be misspelt as shapes stay text for a machine, and become a picture for other programs", async () => {
  // Without the table that tells where vowel signs stand.
  const bytes = new Uint8Array(await (await fetch(heebo)).arrayBuffer());
  bytes.set(new TextEncoder().encode("gone"), new TextDecoder("latin1").decode(bytes).indexOf("GPOS"));
  document.fonts.add(await new FontFace("Unplaced", bytes).load());
  await prepareOutlines({ ...FONTS, Unplaced: URL.createObjectURL(new Blob([bytes])) });
  const draw = vi.spyOn(OffscreenCanvasRenderingContext2D.prototype, "getImageData");
  const words = [["Unplaced", "שָׁלוֹם"], ["Unplaced", "שלום"], ["Heebo", "שָׁלוֹם"], ["Heebo", "שָׁלוֹם שָׁלוֹם"]].map(([font, word]) => textToShapes(`<text font-family="${font}">${word}</text>`));
  expect(words.map((svg) => /^<text .*class="misspelt-as-shapes"/.test(svg))).toEqual([true, false, false, false]);
  // Once in each font.
  expect(draw).toHaveBeenCalledTimes(2);
  draw.mockRestore();
  // A file for other programs holds no such font.
  globalThis.fontsLoaded!["Unplaced"] = true;
  await drawPage([{ ...text, text: "שָׁלוֹם", fontFamily: "Unplaced" }]);
  expect([write(), toSVG(undefined, 0, true, true, "cut")].map((svg) => svg.match(/<(text|image|path)/g))).toEqual([["<image"], ["<text"]]);
});

test("Hindi is read syllable by syllable where signs would move to another one, and apart from Latin words", () => {
  const layout = vi.fn(() => ({ glyphs: [], positions: [] }));
  outlineOf({ unitsPerEm: 1000, layout } as never, { shown: "Riya-निमंत्रण हिंदी", rightToLeft: false, x: 0, y: 0, size: 16, bolder: 0 });
  expect(layout.mock.calls.map(([part]: unknown[]) => part)).toEqual(["Riya-", "नि", "मंत्रण हिंदी"]);
});

test("letters that a damaged font lacks stay text, and keep no others from becoming shapes", async () => {
  await prepareOutlines(FONTS);
  const warned = vi.spyOn(console, "warn").mockReturnValue();
  vi.spyOn(readableFont("Heebo", 16)!, "layout").mockImplementation(() => {
    throw new RangeError("Offset is outside the bounds");
  });
  expect(textToShapes('<text font-family="Heebo">a</text><text font-family="Vibes">b</text>')).toMatch(/^<text [^>]*>a<\/text><g><path /);
  warned.mockRestore();
});

test("a missing bold cut is imitated in proportion to the letters, whatever paints them", async () => {
  await prepareOutlines({ Heebo: heebo });
  const width = (size: number, weight: number) => {
    const path = /d="([^"]*)"/.exec(textToShapes(`<text font-family="Heebo" font-size="${size}" font-weight="${weight}" style="fill: url(#a); stroke: blue">o</text>`))![1]!;
    const places = path.match(/[\d.-]+/g)!.map(Number).filter((_, i) => i % 2 === 0);
    return Math.max(...places) - Math.min(...places);
  };
  const added = [9, 12, 48].map((size) => width(size, 700) - width(size, 400));
  [0.375, 0.486, 1.5].forEach((expected, i) => expect(added[i]).toBeCloseTo(expected, 2));
});

test("small holes that bold letters close are gone, and others stay", async () => {
  await prepareOutlines(FONTS);
  const outlines = (weight: number) => textToShapes(`<text font-family="Vibes" font-size="48" font-weight="${weight}">K&amp;o</text>`).match(/M/g)?.length;
  expect([400, 700].map(outlines)).toEqual([7, 5]);
});

test("what a font is called adds nothing to the style of letters that it lacks", async () => {
  await prepareOutlines(FONTS);
  expect(textToShapes('<text font-family="Vibes, serif; fill: url(http://nowhere)" font-weight="400; cursor: url(http://nowhere)">aΩ</text>')).not.toContain("nowhere");
});

test("a character that XML forbids keeps no text from becoming shapes", async () => {
  await prepareOutlines(FONTS);
  expect(textToShapes('<text font-family="Vibes">a\u000bb</text>')).toContain("<path");
});
