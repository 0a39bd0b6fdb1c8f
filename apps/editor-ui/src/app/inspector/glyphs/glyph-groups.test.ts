import { expect, test } from "vitest";
import { firstGlyphs, glyphCode, glyphGroups } from "./glyph-groups";

const keyboard = Array.from({ length: 94 }, (_key, index) => 0x21 + index);
const font = [0, 0x20, ...keyboard, 0x7f, 0xa0, 0xa9, 0xc9, 0xd7, 0xe9, 0xf7, 0x3b1, 0x2192, 0xe001, 0xfb00, 0x1e001, 0x1f600];
const found = (query: string) => Object.fromEntries(glyphGroups(font, query).map(({ title, codes }) => [title, codes.map(glyphCode).join(" ")]));

test("every character has one kind, swashes first", () => {
  expect(found("")).toEqual({
    "Swashes, ornaments & alternates": "U+E001",
    "Punctuation & symbols": "U+00A9 U+00D7 U+00F7 U+2192",
    "Accented letters": "U+00C9 U+00E9",
    Ligatures: "U+FB00",
    Other: "U+03B1 U+1E001 U+1F600",
    Keyboard: keyboard.map(glyphCode).join(" "),
  });
});

test.each([
  ["é", { "Accented letters": "U+00E9" }],
  [" swash ", { "Swashes, ornaments & alternates": "U+E001" }],
  ["u+E001", { "Swashes, ornaments & alternates": "U+E001", Other: "U+1E001" }],
  ["fb00", { Ligatures: "U+FB00" }],
  ["😀", { Other: "U+1F600" }],
  ["nothing such", {}],
])("%j finds %j", (query, groups) => {
  expect(found(query)).toEqual(groups);
});

test("a search for one letter keeps the kinds that have it in their names", () => {
  expect(Object.keys(found("a"))).toEqual(["Swashes, ornaments & alternates", "Punctuation & symbols", "Accented letters", "Ligatures", "Keyboard"]);
});

test("a long list begins with its first characters, and tells how many there are", () => {
  expect(firstGlyphs(glyphGroups(font), 3).map(({ title, codes, count }) => [title, codes.length, count])).toEqual([["Swashes, ornaments & alternates", 1, 1], ["Punctuation & symbols", 2, 4]]);
});
