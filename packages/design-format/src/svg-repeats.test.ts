/*
 * Checks that repeatsTooMuch flags drawings whose nested repeats multiply, yet accepts large,
 * cyclic or truncated ones that stay within the limit. The drawings are generated by small helpers
 * and handed over as bytes.
 */
import { expect, test } from "vitest";
import { repeatsTooMuch } from "./svg-repeats";

const svg = (content: string): string => `<?xml version="1.0"?><svg xmlns="http://www.w3.org/2000/svg">${content}</svg>`;
const repeat = (times: number, tag: (number: number) => string): string => Array.from({ length: times }, (_, number) => tag(number)).join("");
/** Groups that each repeat the one before them. */
const nested = (depth: number, times: number, use = (id: string) => `<use href="#${id}"/>`): string =>
  svg(`<g id="g0"><path d="M0 0"/></g>${repeat(depth, (level) => `<g id="g${level + 1}">${use(`g${level}`).repeat(times)}</g>`)}`);

// Eight levels of twelve repeats reach the innermost group 12 to the power of 8 times, about 430
// million; three levels make only 1,728 from the outermost group.
test.each<[string, string, boolean]>([
  ["nested eight deep", nested(8, 12), true],
  ["nested, with names written another way", nested(8, 12, (id) => `<s:use title='/>' x:href = '#${id}' ></s:use>`), true],
  ["nested, beside other elements of that name in a comment", nested(8, 12).replace("<g ", '<!-- <g id="g7"/> --><g '), true],
  ["nested, but with little in it", nested(3, 12), false],
  ["one shape many times", svg(`<path id="p" d="M0 0"/>${'<use href="#p"/>'.repeat(150_000)}`), false],
  ["what repeats itself", svg('<g id="a"><use href="#b"/><use href="#b"/></g><g id="b"><use href="#a"/><use href="#a"/></g>'), false],
  ["each one repeats the next", svg(repeat(50_000, (number) => `<use id="u${number}" href="#u${number + 1}"/>`)), true],
  ["a hundred thousand open groups", `<svg><use/>${"<g>".repeat(100_000)}`, false],
  ["cut off", `<svg><use/>${"<!-- ".repeat(100_000)}<a b="`, false],
])("a drawing is counted through, but not for ever: %s", (_, drawing, isTooMuch) => {
  expect(repeatsTooMuch(Buffer.from(drawing), 100_000, 10)).toBe(isTooMuch);
  // The same drawing in UTF-16 with a byte order mark must give the same answer.
  expect(repeatsTooMuch(Buffer.from(`\ufeff${drawing}`, "utf16le"), 100_000, 10)).toBe(isTooMuch);
});

test("what is copied for good counts, however much of it is written", () => {
  const drawing = (times: number) => Buffer.from(svg(`<path id="p" d="M0 0"/>${'<use href="#p"/>'.repeat(times)}`));
  // A repeat counts once as written and once for the shape it draws: 40,000 make about 80,000
  // parts, 60,000 about 120,000, on either side of the limit.
  expect([40_000, 60_000].map((times) => repeatsTooMuch(drawing(times), 100_000))).toEqual([false, true]);
});
