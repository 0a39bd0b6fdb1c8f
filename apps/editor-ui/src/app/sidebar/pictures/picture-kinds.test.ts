import { expect, test } from "vitest";
import { PICTURE_KINDS, nothingShown, pictureLabel, picturesShown } from "./picture-kinds";

const row = (hash: string, more: object = {}) => ({ hash, ext: "png", bytes: 511, source: "design", name: null, url: "", designs: [] as string[], ...more });
// As a Mac writes it: the accent is a character of its own.
const rows = [row("a", { name: "Rose\u0301.png", source: "upload" }), row("b", { designs: ["Party"], ext: "svg", bytes: 512 }), row("c")];
const kind = (value: string) => PICTURE_KINDS.find((entry) => entry.value === value)!;

test.each([
  ["all", "", "abc"], ["all", "   ", "abc"], ["mine", "", "a"], ["design", "", "bc"], ["svg", "", "b"], ["favourites", "", "c"],
  ["all", "ROSE", "a"], ["all", "ros\u00e9", "a"], ["all", "part", "b"], ["mine", "part", ""],
])("%s, searched for “%s”: %s", (value, query, shown) => {
  expect(picturesShown(rows, kind(value), query, ({ hash }) => hash === "c").map(({ hash }) => hash).join("")).toBe(shown);
});

test("an empty list says why", () => {
  expect(nothingShown([], kind("mine"), "x")).toBe("No pictures in the library yet.");
  expect(nothingShown(rows, kind("mine"), "x")).toBe("Nothing matches.");
  expect(nothingShown(rows, kind("mine"), " ")).toMatch(/^Nothing you uploaded yet/);
  expect(nothingShown(rows, kind("svg"), "")).toBe("Nothing here.");
});

test("a tile tells what its file is and who uses it", () => {
  expect(rows.map(pictureLabel)).toEqual(["Rose\u0301.png · PNG · 0 KB · not used in any design", "SVG · 1 KB · used in Party", "PNG · 0 KB · not used in any design"]);
});
