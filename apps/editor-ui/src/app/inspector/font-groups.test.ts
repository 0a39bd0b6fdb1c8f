import type { FontListRow } from "@wenucraft/bridge";
import { expect, test } from "vitest";
import { type FontSources, fontGroups } from "./font-groups";

const id = (digit: string) => `zunFont${digit.repeat(24)}`;
const row = (family: string, name: string, url: string): FontListRow => ({ family, name, url, source: "upload", usedBy: 1 });

const names: Record<string, string> = { [id("a")]: "Great Vibes", [id("b")]: "Cormorant" };
const sources: FontSources = {
  query: "",
  design: [id("a"), id("b")],
  designUrls: { [id("a")]: "vibes.ttf" },
  library: [row(id("c"), "Vibes again", "vibes.ttf"), row(id("d"), "Playfair", "playfair.ttf"), row(id("e"), "Playfair copy", "playfair.ttf"), row(id("b"), "Cormorant", "cormorant.ttf")],
  available: ["Georgia", id("a"), id("f"), id("d"), "Arial"],
  name: (family) => names[family] ?? family,
  isLoaded: (family) => family === "Arial",
};
const listed = (more: Partial<FontSources> = {}) => fontGroups({ ...sources, ...more }).map(({ rows }) => rows.map((font) => font.name));

test("each font is listed once, the design's own first", () => {
  expect(listed()).toEqual([["Cormorant", "Great Vibes"], ["Playfair"], ["Arial", "Georgia"]]);
});

test("a search looks anywhere in the names", () => {
  expect(listed({ query: "  AR " })).toEqual([[], [], ["Arial"]]);
});
