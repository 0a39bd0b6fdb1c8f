import { expect, it } from "vitest";
import { Path, TextPath } from "../../model";
import { CurvedText } from "../curved-text/curved-text";

/** Letters that stand by themselves, from left to right. */
const forms: Record<string, (text: string) => string[]> = {
  "in a row": (text) => seen(new CurvedText(text, { effect: "STRAIGHT" }).letters.filter((letter) => letter.text).map((letter) => [letter.left, letter.text])),
  "on a line": (text) => {
    const along = new TextPath(text, { path: new Path("M 0 0 L 900 0") } as object);
    // Measuring the line places its letters.
    along.getLineWidth(0);
    return seen(along._textLines[0].map((letter, i) => [along.__charBounds[0][i].renderLeft!, letter]));
  },
};
const seen = (letters: [number, string][]) => letters.sort(([a], [b]) => a - b).map(([, letter]) => letter);

it.each<[string, string[]]>([
  ["חג (25)!", ["!", "(", "2", "5", ")", " ", "ג", "ח"]],
  ["שָׁנָה", ["ה", "נָ", "שָׁ"]],
  ["ab חג", ["a", "b", " ", "ג", "ח"]],
  ["عيد 7\nسعيد!", ["!", "سعيد", " ", "7", " ", "عيد"]],
  ["عـيد", ["عـيد"]],
])("letters %s are seen in reading order, Arabic words whole", (text, expected) => {
  for (const form of Object.values(forms)) expect(form(text)).toEqual(expected);
});

it("letters keep their colours where they stand in another order", () => {
  const styles = { 0: { 0: { fill: "red" } }, 1: { 1: { fill: "blue" } } };
  const along = new TextPath("חג\nשמח", { styles, path: new Path("M 0 0 L 900 0") } as object);
  expect(along._textLines[0].map((letter, i) => [letter, along.getValueOfPropertyAt(0, i, "fill")]).filter(([, fill]) => fill !== along.fill)).toEqual([["מ", "blue"], ["ח", "red"]]);
});
