import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { deflateSync } from "node:zlib";
import { afterAll, describe, expect, test } from "vitest";
import { inkEdges, inkIn, pageColour, type Bitmap } from "./bitmap";
import { jpegSize, pdfPage, psName } from "./files";
import { findCopies, rectanglesByPage, titleOf } from "./pdf-measure";

const folder = mkdtempSync(join(tmpdir(), "wenu-measure-"));
afterAll(() => rmSync(folder, { recursive: true }));

function pdf(...contents: (string | Buffer)[]): string {
  const file = join(folder, "sheet.pdf");
  writeFileSync(file, Buffer.concat(contents.map((part) => (typeof part === "string" ? Buffer.from(part, "latin1") : Buffer.concat([Buffer.from("stream\r\n"), deflateSync(part), Buffer.from("\nendstream\n")])))));
  return file;
}

describe("a sheet's rectangles", () => {
  test("lie where the drawing's transforms put them", () => {
    const file = pdf("stream\nplain 0 0 9 9 re cm\nendstream\n", Buffer.from("Q q 1 0 0 1 54 216 cm 0 0 504 360 re f Q 1 0 0 1 0 0 cm 0 720 72 72 re"));
    expect(rectanglesByPage(file)).toEqual([[{ left: 0.75, top: 3, width: 7, height: 5 }, { left: 0, top: 0, width: 1, height: 1 }]]);
  });

  test("count as one copy for each place", () => {
    const at = (x: number) => `1 0 0 1 0 0 cm ${x * 72} 72 144 216 re`;
    expect(findCopies(pdf(Buffer.from(`${at(1)} ${at(1.1)} ${at(4)} 0 0 30 30 re`)), { width: 2, height: 3 })[0]!.copies.map(({ left }) => left)).toEqual([1, 4]);
  });
});

test.each([
  ["/Title (plain) /Title <FEFF00DC0062>", "Üb"],
  ["/Title (A card)", "A card"],
  ["/Author (x)", null],
])("the title of %s is %s", (text, title) => {
  expect(titleOf(pdf(text))).toBe(title);
});

test("sizes are read past other segments, and a missing one is said", () => {
  const progressive = Buffer.from([0xff, 0xd8, 0xff, 0xc4, 0, 3, 9, 0xff, 0xc2, 0, 17, 8, 0, 30, 0, 40, 3, 0, 0]);
  expect(jpegSize(progressive)).toEqual([40, 30]);
  expect(jpegSize(Buffer.from([0xff, 0xd8, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10]))).toBeNull();
  expect(pdfPage(Buffer.from("/MediaBox [0 0 360.2 503.9]"))).toEqual([360, 504]);
});

test("a font's first PostScript name counts, in its platform's own letters", () => {
  const name = (platform: number, text: Buffer) => {
    const font = Buffer.alloc(12 + 16 + 6 + 12);
    font.writeUInt16BE(1, 4);
    font.write("name", 12, "latin1");
    font.writeUInt32BE(28, 20);
    font.writeUInt16BE(1, 30);
    font.writeUInt16BE(18, 32);
    [platform, 0, 0, 6, text.length, 0].forEach((value, i) => font.writeUInt16BE(value, 34 + i * 2));
    return Buffer.concat([font, text]);
  };
  expect(psName(name(1, Buffer.from("Inter")))).toBe("Inter");
  expect(psName(name(3, Buffer.from("Inter", "utf16le").swap16()))).toBe("Inter");
});

test("ink, its edges and the page's colour leave out the viewer's grey", () => {
  const page = (pixel: (x: number) => [number, number, number]): Bitmap => ({
    width: 8, height: 4, bytes: Uint8Array.from(Array.from({ length: 32 }, (_, i) => [...pixel(i % 8), 255]).flat()),
  });
  const grey = page(() => [128, 128, 128]);
  expect([inkIn(grey, 0, 1), inkEdges(grey, 0, 1)]).toEqual([0, null]);
  const red = page((x) => (x < 2 ? [128, 128, 128] : x < 6 ? [0, 0, 255] : [255, 255, 255]));
  expect(inkEdges(red, 0, 1)).toEqual({ left: 2, right: 5, width: 4 });
  expect(inkIn(red, 0, 1)).toBeCloseTo(2 / 3);
  expect(pageColour(red)).toEqual({ red: 248, green: 8, blue: 8 });
});
