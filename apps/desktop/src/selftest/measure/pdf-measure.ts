/** Measures PDF files that the app exported: where rectangles lie on a sheet, and the document's title. */
import { readFileSync } from "node:fs";
import { inflateSync } from "node:zlib";

export interface Sheet {
  /** In inches. */
  width: number;
  height: number;
}
/** In inches from the sheet's top left corner. */
export interface Box extends Sheet {
  left: number;
  top: number;
}
type Matrix = [number, number, number, number, number, number];

const LETTER: Sheet = { width: 8.5, height: 11 };
const IDENTITY: Matrix = [1, 0, 0, 1, 0, 0];

/** One list for each page that draws rectangles. */
export const rectanglesByPage = (file: string, sheet = LETTER): Box[][] =>
  streams(readFileSync(file)).filter((text) => /\bre\b/.test(text) && /\bcm\b/.test(text)).map((text) => rectangles(text, sheet.height * 72));

/** The copies of a design on each sheet: boxes of the expected size, one for each place. */
export function findCopies(file: string, expected: Sheet, sheet = LETTER, tolerance = 0.2): { sheet: number; copies: Box[] }[] {
  const near = (a: number, b: number) => Math.abs(a - b) <= tolerance;
  return rectanglesByPage(file, sheet).map((boxes, index) => {
    const copies: Box[] = [];
    for (const box of boxes) {
      const isCopy = near(box.width, expected.width) && near(box.height, expected.height);
      if (isCopy && !copies.some((other) => near(other.left, box.left) && near(other.top, box.top))) copies.push(box);
    }
    return { sheet: index + 1, copies: copies.sort((a, b) => a.top - b.top || a.left - b.left) };
  });
}

export function titleOf(file: string): string | null {
  const text = readFileSync(file, "latin1");
  const hex = /\/Title\s*<([\da-f\s]*)>/i.exec(text)?.[1];
  if (hex === undefined) return /\/Title\s*\(([^)]*)\)/.exec(text)?.[1] ?? null;
  const bytes = Buffer.from(hex.replace(/\s/g, ""), "hex");
  return bytes.subarray(0, bytes.length & ~1).swap16().toString("utf16le").replace(/^\ufeff/, "");
}

/** Streams that are packed otherwise hold pictures and fonts. */
function streams(bytes: Buffer): string[] {
  const found: string[] = [];
  for (let at = bytes.indexOf("stream"); at !== -1; ) {
    let start = at + "stream".length;
    if (bytes[start] === 0x0d) start += 1;
    if (bytes[start] === 0x0a) start += 1;
    const end = bytes.indexOf("endstream", start);
    if (end === -1) break;
    try {
      found.push(inflateSync(bytes.subarray(start, end)).toString("latin1"));
    } catch {
      // Not deflated.
    }
    at = bytes.indexOf("stream", end + "endstream".length);
  }
  return found;
}

function rectangles(text: string, sheetHeight: number): Box[] {
  const boxes: Box[] = [];
  const kept: Matrix[] = [];
  let matrix = IDENTITY;
  const tokens = text.split(/\s+/).filter(Boolean);
  tokens.forEach((token, i) => {
    const before = (count: number) => tokens.slice(i - count, i).map(Number);
    if (token === "q") kept.push(matrix);
    else if (token === "Q") matrix = kept.pop() ?? IDENTITY;
    else if (token === "cm" && i >= 6) matrix = concatenate(before(6) as Matrix, matrix);
    else if (token === "re" && i >= 4 && before(4).every(Number.isFinite)) boxes.push(boxOf(before(4) as [number, number, number, number], matrix, sheetHeight));
  });
  return boxes;
}

const concatenate = ([a, b, c, d, e, f]: Matrix, [A, B, C, D, E, F]: Matrix): Matrix =>
  [a * A + b * C, a * B + b * D, c * A + d * C, c * B + d * D, e * A + f * C + E, e * B + f * D + F];

function boxOf([x, y, width, height]: [number, number, number, number], [a, b, c, d, e, f]: Matrix, sheetHeight: number): Box {
  const corners = [[x, y], [x + width, y], [x, y + height], [x + width, y + height]] as const;
  const xs = corners.map(([px, py]) => a * px + c * py + e);
  const ys = corners.map(([px, py]) => b * px + d * py + f);
  const inches = (points: number) => Math.round((points / 72) * 1000) / 1000;
  return {
    left: inches(Math.min(...xs)),
    top: inches(sheetHeight - Math.max(...ys)),
    width: inches(Math.max(...xs) - Math.min(...xs)),
    height: inches(Math.max(...ys) - Math.min(...ys)),
  };
}
