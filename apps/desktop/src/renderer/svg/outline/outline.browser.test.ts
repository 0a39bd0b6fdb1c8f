/// <reference types="vite/client" />
import heebo from "@expo-google-fonts/heebo/400Regular/Heebo_400Regular.ttf?url";
import vibes from "@fontsource/great-vibes/files/great-vibes-latin-400-normal.woff?url";
import { beforeAll, expect, test } from "vitest";
import { difference, drawPage, pixelsOf } from "../testing";
import { toSVG } from "../to-svg";
import { prepareOutlines } from "./outline-fonts";
import { textToShapes } from "./text-to-shapes";

const FONTS = { Vibes: vibes, Heebo: heebo };

beforeAll(async () => {
  for (const [family, url] of Object.entries(FONTS)) document.fonts.add(await new FontFace(family, `url(${url})`).load());
  globalThis.fontsLoaded = { Vibes: true, Heebo: true };
});

const text = { type: "textbox", text: "Añ fi", left: 20, top: 40, width: 170, fontSize: 60, fontFamily: "Vibes, sans-serif", strokeWidth: 0, fill: "navy" };
const write = () => toSVG(undefined, 0, true);

test.each<[string, object]>([
  ["plain", {}],
  ["bold", { fontWeight: "bold" }],
  ["italic", { fontStyle: "italic" }],
  ["in two colours and sizes", { styles: { 0: { 0: { fill: "red", fontSize: 80 } } } }],
  ["letters that the font lacks", { text: "a Ωж b", fontSize: 50 }],
  ["along a path", { type: "textPath", text: "around", fontSize: 40, pathAlign: "center", path: { type: "path", path: [["M", -70, 40], ["Q", 0, -60, 70, 40]], fill: "", stroke: "" } }],
  ["a Hebrew line with a year, a word in Latin and brackets", { text: "קיץ (2025) abc של", fontFamily: "Heebo", left: 5, width: 190, fontSize: 24 }],
  ["Hebrew in two colours", { text: "חג שמח 12:30", fontFamily: "Heebo", fontSize: 28, styles: { 0: { 3: { fill: "red" }, 4: { fill: "red" } } } }],
  ["coloured brackets between Hebrew words, in a line that begins in English", { text: "a של (שבע)", fontFamily: "Heebo", fontSize: 34, left: 5, width: 190, styles: { 0: { 5: { fill: "red" }, 9: { fill: "red" } } } }],
  ["Hebrew that begins at the right", { text: "שנת 2025!", fontFamily: "Heebo", fontSize: 28, direction: "rtl" }],
  ["further outlines", { zunStyles: { strokeLayers: [{ color: "#ff0000", width: 6 }] } }],
])("text becomes shapes that look like it: %s", async (name, settings) => {
  expect(await prepareOutlines(FONTS)).toEqual([{ family: "Vibes", ok: true }, { family: "Heebo", ok: true }]);
  const canvas = await drawPage([{ ...text, ...settings }]);
  const svg = write();
  expect(svg).toContain("<path");
  expect(svg.match(/<text/g) ?? []).toHaveLength(/lacks/.test(name) ? 1 : 0);
  expect(difference(canvas.getContext().getImageData(0, 0, 200, 200), await pixelsOf(svg, 200, 200))).toBeLessThan(6);
});

test("a text whose font can't be read becomes a picture, and stays text in a group", async () => {
  expect(await prepareOutlines({ Vibes: "/lost.woff" })).toEqual([{ family: "Vibes", ok: false }]);
  await drawPage([text, { type: "group", left: 0, top: 0, width: 200, height: 200, objects: [text] }]);
  const svg = write();
  expect(svg.match(/<image/g)).toHaveLength(1);
  expect(svg.match(/<text/g)).toHaveLength(1);
});

test("lines and a missing bold cut are imitated in proportion to the letters", async () => {
  await prepareOutlines({ Vibes: vibes });
  const width = (size: number, paint = "fill: red") =>
    /stroke-width: ([\d.]+)/.exec(textToShapes(`<text x="0" y="0" font-family="Vibes" font-size="${size}" font-weight="700"><tspan style="${paint}">a</tspan></text>`))?.[1];
  expect([9, 12, 48].map((size) => width(size))).toEqual(["0.375", "0.486", "1.5"]);
  expect(textToShapes('<text y="100" font-family="Vibes" font-size="30" text-decoration="underline">a</text>')).toMatch(/<rect x="0" y="102" width="[\d.]+" height="2"/);
  expect([width(12, "fill: url(#a)"), width(12, "stroke: blue")]).toEqual([undefined, undefined]);
});

test("what a font is called adds nothing to the style of letters that it lacks", async () => {
  await prepareOutlines(FONTS);
  expect(textToShapes('<text font-family="Vibes, serif; fill: url(http://nowhere)" font-weight="400; cursor: url(http://nowhere)">aΩ</text>')).not.toContain("nowhere");
});

test("a character that XML forbids keeps no text from becoming shapes", async () => {
  await prepareOutlines(FONTS);
  expect(textToShapes('<text font-family="Vibes">a\u000bb</text>')).toContain("<path");
});
