import { pdfPageInches } from "@wenucraft/design-format";
import { describe, expect, test } from "vitest";
import { documentOf } from "../../../tests/designs";
import { namespaceIds } from "./namespace-ids";
import { sheetDocument } from "./sheet-document";
import { planPdf } from "./sheet-plan";
import { trimMarks } from "./trim-marks";

const card = (more = {}) => ({ ...documentOf("Card", [[]], { width: 750, height: 1050, print: { width: 5, height: 7, unit: "in" }, ...more }), id: "card" }) as Parameters<typeof planPdf>[0];

describe("plans", () => {
  test.each([
    [undefined, 0.125],
    [0, 0.125],
    [0.25, 0.25],
    [-1, 0],
  ])("a design's bleed of %s gives %s in", (bleed_value, bleed) => {
    expect(planPdf(card({ bleed_value }), { bleed: true }).bleed).toBe(bleed);
    expect(planPdf(card({ bleed_value }), {}).bleed).toBe(0);
  });

  test("a design that doesn't fit says by how much", () => {
    const letter = card({ print: { width: 8.5, height: 11, unit: "in" } });
    expect(pdfPageInches(letter)).toEqual({ width: 8.5, height: 11 });
    expect(() => planPdf(letter, { paper: "letter", bleed: true, cropMarks: true })).toThrow(
      "The design is 8.50 × 11.00 in (9.25 × 11.75 in with bleed and marks), which does not fit on 8.5 × 11 in (Letter). Choose a larger page size, or turn off bleed or trim marks.",
    );
    expect(() => planPdf(letter, { paper: "a9" })).toThrow('Unknown page size "a9"');
  });
});

test("ids and the references to them get a suffix of their own, whole names only", () => {
  const drawing = '<g id="CLIP_1"/><g id="SVGID_1"/><g id="SVGID_11" fill="url(#SVGID_1)" clip-path="url(#CLIP_1)"/><use xlink:href="#SVGID_11"/><a href="#elsewhere"/>';
  expect(namespaceIds(drawing, "__p0c1")).toBe(
    '<g id="CLIP_1__p0c1"/><g id="SVGID_1__p0c1"/><g id="SVGID_11__p0c1" fill="url(#SVGID_1__p0c1)" clip-path="url(#CLIP_1__p0c1)"/><use xlink:href="#SVGID_11__p0c1"/><a href="#elsewhere"/>',
  );
});

test("trim marks stand at the trimmed edges, clear of the bleed", () => {
  const marks = trimMarks({ width: 5.25, height: 7.25 }, 0.25, 0.125);
  const lines = Array.from(marks.matchAll(/x1="([\d.]+)" y1="([\d.]+)" x2="([\d.]+)" y2="([\d.]+)"/g), ([, ...ends]) => ends.map(Number));
  expect(lines).toHaveLength(8);
  expect(lines.slice(0, 3)).toEqual([[0.375, 0, 0.375, 0.1875], [0.375, 7.5625, 0.375, 7.75], [5.375, 0, 5.375, 0.1875]]);
});

test("no name of a document leaves the place where it stands", () => {
  const evil = `a</style><script>'"\\`;
  const html = sheetDocument(planPdf(card(), {}), { title: evil, fonts: { [evil]: evil }, bodies: ["<svg/>"] });
  expect(html.match(/<\/style>/g)).toHaveLength(1);
  expect(html).not.toContain("<script>");
  expect(html).toContain(String.raw`font-family:'a\3c /style\3e \3c script\3e \27 \22 \5c '`);
});
