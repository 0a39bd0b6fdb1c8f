/*
 * Feeds short pieces of SVG text to cricutReport and compares the problems it names, their counts
 * and their order. No window or file is needed, as the report works on text alone.
 */
import { expect, test } from "vitest";
import { cricutReport } from "./cricut-report";

const FILLED = '<path d="M0 0" style="stroke: none; fill: rgb(0,0,0); fill-opacity: 1;"></path>';
const kinds = (svg: string) => cricutReport(svg).problems.map(({ kind, count }) => `${count} ${kind}`);

test("everything that can't be cut is named once, in plain words", () => {
  // The three images have two sources, "a" and "b", so they count as two pictures. One of the two
  // texts carries the misspelt class, which leaves one for the font problem.
  const report = cricutReport(`<image href="a"/><image href="b"/><image xlink:href="a"/><clipPath/><mask/><linearGradient/><path fill="none" stroke="#000"/><text>a<tspan/></text><text x="1" class="misspelt-as-shapes">b</text>${FILLED}`);
  expect(report).toMatchObject({ paths: 2, ok: false });
  expect(report.problems.map(({ kind, message }) => [kind, message.split(" — ")[0]])).toEqual([
    ["image", "2 pictures"], ["clip", "2 clipped or masked elements"], ["gradient", "1 gradient"], ["stroke", "1 outline with no fill"],
    ["text", "1 piece of text in a font this app has no file for, so it could not be turned into outlines"],
    ["spelling", "1 piece of text that would be misspelt as outlines"],
  ]);
});

// The pairs around 5000 and 5001 paths fix the limit as inclusive. The others tell a visible
// stroke without fill from shapes that have a fill or no stroke.
test.each<[string, string[]]>([
  [FILLED + FILLED, []],
  ['<path fill="none" stroke="none"/><path fill="none"/>', []],
  ['<rect style="stroke: rgb(0,0,0); stroke-width: 2; fill: none; fill-rule: nonzero;"/>', ["1 stroke"]],
  ['<rect style="stroke: rgb(0,0,0); fill: rgb(0,0,0); fill-opacity: 0; fill-rule: nonzero;"/>', ["1 stroke"]],
  ['<rect style="stroke: none; fill: rgb(0,0,0); fill-opacity: 0;"/>', []],
  ['<rect fill="none" stroke="red" style="fill: red"/>', []],
  ["<path/>".repeat(5000), []],
  ["<path/>".repeat(5001), ["5001 paths"]],
])("%.90s", (svg, expected) => {
  expect(kinds(svg)).toEqual(expected);
});
