/** Sizes and names read from the bytes of exported files. */

export const pngSize = (bytes: Buffer): [width: number, height: number] => [bytes.readUInt32BE(16), bytes.readUInt32BE(20)];

/** Null when no frame header is found. */
export function jpegSize(bytes: Buffer): [width: number, height: number] | null {
  for (let at = 2; at + 9 < bytes.length; ) {
    if (bytes[at] !== 0xff) {
      at += 1;
      continue;
    }
    const marker = bytes[at + 1]!;
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (isFrame) return [bytes.readUInt16BE(at + 7), bytes.readUInt16BE(at + 5)];
    at += 2 + bytes.readUInt16BE(at + 2);
  }
  return null;
}

/** The first page's size in points. */
export function pdfPage(bytes: Buffer): [width: number, height: number] | null {
  const box = /\/MediaBox\s*\[\s*([\d.]+)\s+([\d.]+)\s+([\d.]+)\s+([\d.]+)\s*\]/.exec(bytes.toString("latin1"));
  if (!box) return null;
  const [x0, y0, x1, y1] = box.slice(1).map(Number) as [number, number, number, number];
  return [Math.round(x1 - x0), Math.round(y1 - y0)];
}

/** The PostScript name of a TrueType font; null when it has none. */
export function psName(font: Buffer): string | null {
  const POSTSCRIPT = 6;
  for (let table = 12; table < 12 + font.readUInt16BE(4) * 16; table += 16) {
    if (font.toString("latin1", table, table + 4) !== "name") continue;
    const start = font.readUInt32BE(table + 8);
    const storage = start + font.readUInt16BE(start + 4);
    for (let record = start + 6; record < start + 6 + font.readUInt16BE(start + 2) * 12; record += 12) {
      if (font.readUInt16BE(record + 6) !== POSTSCRIPT) continue;
      const from = storage + font.readUInt16BE(record + 10);
      const text = font.subarray(from, from + font.readUInt16BE(record + 8));
      return font.readUInt16BE(record) === 1 ? text.toString("latin1") : Buffer.from(text).swap16().toString("utf16le");
    }
  }
  return null;
}
