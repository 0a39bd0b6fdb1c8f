import { expect, test } from "vitest";
import { withOwnFontNames } from "./own-font-names";

const embedded = [
  { family: "zunFont1", installed: { family: "思源 A&S Bob's", isBold: true, isItalic: true } },
  { family: "zunFont2", installed: { family: "Plain", isBold: false, isItalic: false } },
  { family: "zunFont3", installed: { family: 'Odd"; fill: url(http://nowhere)', isBold: false, isItalic: false } },
  { family: "zunFont4", installed: null },
];
const CUT = "font-weight: bold; font-style: italic; ";

test.each([
  ["a bold and italic font", '<text font-family="zunFont1, serif"><tspan x="1">font-family="zunFont2"</tspan></text>', `<text font-family="zunFont1, &quot;思源 A&amp;S Bob's&quot;, serif"><tspan x="1" style="${CUT}">font-family="zunFont2"</tspan></text>`],
  ["letters in it", `<text font-family="'zunFont2'"><tspan style="font-family: 'zunFont1'; ">a</tspan><tspan>b</tspan></text>`, `<text font-family="'zunFont2', &quot;Plain&quot;"><tspan style="font-family: 'zunFont1', &quot;思源 A&amp;S Bob's&quot;; ${CUT}">a</tspan><tspan>b</tspan></text>`],
  ["letters in another font", '<text font-family="zunFont1"><tspan style="font-family: &quot;Über&quot;; ">a</tspan></text><text><tspan>b</tspan></text>', `<text font-family="zunFont1, &quot;思源 A&amp;S Bob's&quot;"><tspan style="font-family: &quot;Über&quot;; ">a</tspan></text><text><tspan>b</tspan></text>`],
  ["a name that would be more than a name, and none", '<text font-family="zunFont3"></text><text font-family="zunFont4"></text>', '<text font-family="zunFont3"></text><text font-family="zunFont4"></text>'],
])("drawing programs find the installed font: %s", (_, svg, expected) => {
  expect(withOwnFontNames(svg, embedded)).toBe(expected);
});
