import { expect, test } from "vitest";
import { collectFontIds, isManagedFont, parseFontStack, rewriteFontIds } from "./font-ids";

const A = "zunFont0123456789abcdef01234567";
const B = "zunFontffffffffffffffffffffffff";

const withFamilies = (...families: unknown[]) => ({ pages: [{ page_num: 1, background: null, elements: families.map((fontFamily) => ({ styles: { 0: { 0: { fontFamily } } } })) }] });

test("a font stack gives its names without quotes, blanks and empty entries", () => {
  expect(parseFontStack(` "Open Sans" ,Arial ,, 'x'`)).toEqual(["Open Sans", "Arial", "x"]);
  expect(parseFontStack(undefined)).toEqual([]);
});

test.each([
  [A, true],
  [A.toUpperCase(), true],
  [A.slice(0, -1), false],
  [`${A}0`, false],
  [`${A.slice(0, -1)}g`, false],
  [`'${A}'`, false],
])("%s is a managed font: %s", (name, expected) => {
  expect(isManagedFont(name)).toBe(expected);
});

test("only stacks that name a moved font are written anew", () => {
  const doc = withFamilies(`${A}, 'Arial'`, `${B}, 'Arial'`, `"${A}"`);
  expect(collectFontIds(doc)).toEqual([A, B]);
  expect(rewriteFontIds(doc, new Map([[A, B], ["Arial", "Times"]]))).toBe(2);
  expect(doc).toEqual(withFamilies(`${B},Arial`, `${B}, 'Arial'`, B));
});
