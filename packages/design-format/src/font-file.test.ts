import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { describe, expect, test } from "vitest";
import { isFontFile, readFontCharacters, readFontName, readInstalledFont } from "./font-file";

test.each([
  "apps/desktop/fixtures/fonts/Roboto-Regular-6.ttf",
  "node_modules/@expo-google-fonts/heebo/400Regular/Heebo_400Regular.ttf",
  "node_modules/@expo-google-fonts/heebo/600SemiBold/Heebo_600SemiBold.ttf",
  "node_modules/@expo-google-fonts/heebo/700Bold/Heebo_700Bold.ttf",
])("%s reads as the system's own font tool reads it", (file) => {
  const [names = "", characters = "", family, style] = execFileSync("fc-query", ["--index=0", "--format", "%{fullname}|%{charset}|%{family}|%{style}", file], { encoding: "utf8" }).split("|");
  const expected = characters.split(" ").flatMap((range) => {
    const [first = 0, last = first] = range.split("-").map((code) => parseInt(code, 16));
    return Array.from({ length: last - first + 1 }, (_, index) => first + index);
  });
  const bytes = readFileSync(file);
  expect(names.split(",")).toContain(readFontName(bytes));
  expect(readInstalledFont(bytes)).toEqual({ family: family?.split(",").at(-1), isBold: style === "Bold", isItalic: false });
  // The tool leaves out the control characters that a font maps to nothing.
  expect(readFontCharacters(bytes)?.filter((code) => code >= 0x20)).toEqual(expected);
  // Cut off anywhere, it can't be used.
  expect([bytes.length, bytes.length / 2, 50, 0].map((length) => isFontFile(bytes.subarray(0, length)))).toEqual([true, false, false, false]);
});

const u16 = (...values: number[]): number[] => values.flatMap((value) => [(value >> 8) & 255, value & 255]);
const u32 = (...values: number[]): number[] => values.flatMap((value) => u16(value >>> 16, value & 0xffff));
const ascii = (text: string): number[] => [...text].map((letter) => letter.charCodeAt(0));
const wide = (text: string): number[] => u16(...ascii(text));

/** A font file with one table; it lies inside a larger buffer, as a package's entries do. */
function fontFile(tag: string, table: number[]): Uint8Array {
  const bytes = [...u32(0x00010000), ...u16(1, 0, 0, 0), ...ascii(tag), ...u32(0, 28, table.length), ...table];
  return new Uint8Array([9, 9, 9, ...bytes]).subarray(3);
}

type Name = { platform: number; encoding: number; id: number; text: number[] };

function nameTable(names: Name[]): number[] {
  const storage = names.flatMap((name) => name.text);
  let offset = 0;
  const records = names.flatMap(({ platform, encoding, id, text }) => {
    offset += text.length;
    return u16(platform, encoding, 0, id, text.length, offset - text.length);
  });
  return [...u16(0, names.length, 6 + records.length), ...records, ...storage];
}

describe("a font's name", () => {
  const mac = (id: number, text: string): Name => ({ platform: 1, encoding: 0, id, text: ascii(text) });
  const windows = (id: number, text: string, encoding = 1): Name => ({ platform: 3, encoding, id, text: wide(text) });
  test.each<[string, Name[], string | null]>([
    ["the first full name that can be read", [windows(4, "Symbol", 0), mac(4, "Mac"), windows(4, "Windows")], "Mac"],
    ["the family when every full name is blank", [windows(1, "Family"), windows(4, " "), mac(4, "")], "Family"],
    ["nothing without a usable record", [windows(2, "Bold"), windows(4, "Symbol", 0)], null],
  ])("%s", (_, names, expected) => {
    const file = fontFile("name", nameTable(names));
    expect(readFontName(file)).toBe(expected);
    expect(readFontName(file.subarray(0, 40))).toBeNull();
  });
});

describe("a font's characters", () => {
  const groups = (...ranges: [number, number][]): number[] => [...u16(12, 0), ...u32(0, 0, ranges.length), ...ranges.flatMap(([first, last]) => u32(first, last, 1))];
  const segments = (parts: { start: number; end: number; delta: number; rangeOffset?: number }[], glyphs: number[] = []): number[] => [
    ...u16(4, 0, 0, parts.length * 2, 0, 0, 0),
    ...u16(...parts.map((part) => part.end), 0),
    ...u16(...parts.map((part) => part.start)),
    ...u16(...parts.map((part) => part.delta)),
    ...u16(...parts.map((part) => part.rangeOffset ?? 0)),
    ...u16(...glyphs),
  ];
  const cmap = (...subtables: { platform: number; encoding: number; data: number[] }[]): Uint8Array => {
    let offset = 4 + subtables.length * 8;
    const records = subtables.flatMap(({ platform, encoding, data }) => {
      offset += data.length;
      return [...u16(platform, encoding), ...u32(offset - data.length)];
    });
    return fontFile("cmap", [...u16(0, subtables.length), ...records, ...subtables.flatMap((subtable) => subtable.data)]);
  };
  const closing = { start: 0xffff, end: 0xffff, delta: 1 };
  const short = { platform: 3, encoding: 1, data: segments([{ start: 65, end: 66, delta: 0 }, closing]) };
  const long = { platform: 3, encoding: 10, data: groups([0x1f600, 0x1f601]) };

  test("the long map wins over the short one in either order", () => {
    expect(readFontCharacters(cmap(short, long))).toEqual([0x1f600, 0x1f601]);
    expect(readFontCharacters(cmap(long, short))).toEqual([0x1f600, 0x1f601]);
    expect(readFontCharacters(cmap({ ...short, platform: 1, encoding: 0 }))).toBeNull();
  });

  test("a glyph list decides by its entries, which count from the place of their offset", () => {
    // The glyph list begins behind the offsets of both segments.
    const listed = { start: 65, end: 68, delta: 0xffff, rangeOffset: 4 };
    expect(readFontCharacters(cmap({ ...short, data: segments([listed, closing], [5, 0, 1, 7]) }))).toEqual([65, 68]);
  });

  test("one group gives at most 65,536 codes", () => {
    expect(readFontCharacters(cmap({ ...long, data: groups([0, 0x10ffff]) }))).toHaveLength(65_536);
  });

  test("a crafted file whose records cover the same ground over and over is given up", () => {
    const everything = { start: 0, end: 0xfffe, delta: 0, rangeOffset: 0 };
    expect(readFontCharacters(cmap({ ...short, data: segments(Array.from({ length: 30_000 }, () => everything)) }))).toBeNull();
    expect(readFontCharacters(cmap({ ...long, data: groups(...Array.from({ length: 100_000 }, (): [number, number] => [0, 0x10ffff])) }))).toBeNull();
  });
});
