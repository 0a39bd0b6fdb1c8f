/** Reads a font's name and characters straight from its file: big-endian tables, found through a directory. */

/** By its first bytes, and whole: a font may lack names, and characters too. */
export function isFontFile(bytes: Uint8Array): boolean {
  try {
    const file = new FontFile(bytes);
    const kind = file.text(0, 4, 1);
    if (kind === "ttcf") return true;
    if (kind === "wOFF" || kind === "wOF2") return file.u32(8) <= bytes.length;
    const tables = Array.from({ length: file.u16(4) }, (_, index) => 12 + index * 16);
    return ["\0\x01\0\0", "OTTO", "true"].includes(kind) && tables.every((record) => file.u32(record + 8) + file.u32(record + 12) <= bytes.length);
  } catch {
    return false;
  }
}

/** The font's full name, else its family name, else null. Never throws. */
export const readFontName = (bytes: Uint8Array): string | null => readName(bytes, [FULL_NAME, FAMILY_NAME]);

/** How programs find a font that is installed: by its family, and there by its cut. */
export interface InstalledFont {
  family: string;
  isBold: boolean;
  isItalic: boolean;
}

/** Null for a font without a family name. Never throws. */
export function readInstalledFont(bytes: Uint8Array): InstalledFont | null {
  const family = readName(bytes, [FAMILY_NAME]);
  const cut = readTable(bytes, "OS/2", (file, table) => {
    const style = file.u16(table + 62);
    // Semibold and black fonts are families of their own: without them, a bold font in their place would be far too wide.
    return { isBold: file.u16(table + 4) >= 600 && (style & 0x20) > 0, isItalic: (style & 0x201) > 0 };
  });
  return family === null ? null : { family, isBold: false, isItalic: false, ...cut };
}

/** The first of the wanted names that the font has. */
function readName(bytes: Uint8Array, wanted: number[]): string | null {
  return readTable(bytes, "name", (file, table) => {
    const count = file.u16(table + 2);
    const storage = table + file.u16(table + 4);
    const names = new Map<number, string>();
    for (let index = 0; index < count; index += 1) {
      const record = table + 6 + index * 12;
      const nameId = file.u16(record + 6);
      if (!wanted.includes(nameId) || names.has(nameId)) continue;
      const unitSize = characterSize(file.u16(record), file.u16(record + 2));
      if (!unitSize) continue;
      const text = file.text(storage + file.u16(record + 10), file.u16(record + 8), unitSize).trim();
      if (text) names.set(nameId, text);
    }
    return wanted.map((nameId) => names.get(nameId)).find(Boolean) ?? null;
  });
}

/** The code points that the font draws, ascending, or null. Never throws. */
export function readFontCharacters(bytes: Uint8Array): number[] | null {
  return readTable(bytes, "cmap", (file, table) => {
    const map = findCharacterMap(file, table);
    if (!map) return null;
    const isDrawn = new Uint8Array(LAST_CODE_POINT + 1);
    if (map.format === 12) markGroups(file, map.at, isDrawn);
    else markSegments(file, map.at, isDrawn);
    const codes: number[] = [];
    for (let code = 0; code <= LAST_CODE_POINT; code += 1) if (isDrawn[code]) codes.push(code);
    return codes;
  });
}

const FAMILY_NAME = 1;
const FULL_NAME = 4;

const LAST_CODE_POINT = 0x10ffff;
const MAX_CODES_PER_GROUP = 65_536;

/** Far more than any real font needs, and still a matter of milliseconds. */
const MAX_STEPS = 2 ** 24;

class FontFile {
  private readonly view: DataView;
  private steps = 0;

  constructor(bytes: Uint8Array) {
    this.view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  }

  u16(at: number): number {
    return this.view.getUint16(at);
  }

  u32(at: number): number {
    return this.view.getUint32(at);
  }

  text(start: number, length: number, unitSize: 1 | 2): string {
    this.spend(length);
    let text = "";
    for (let at = start; at + unitSize <= start + length; at += unitSize) {
      text += String.fromCharCode(unitSize === 2 ? this.view.getUint16(at) : this.view.getUint8(at));
    }
    return text;
  }

  /** Stops a crafted file whose records all cover the same ground again and again. */
  spend(steps: number): void {
    this.steps += Math.max(0, steps);
    if (this.steps > MAX_STEPS) throw new RangeError("too much to read for a font");
  }
}

function readTable<T>(bytes: Uint8Array, tag: string, read: (file: FontFile, table: number) => T | null): T | null {
  try {
    const file = new FontFile(bytes);
    const count = file.u16(4);
    for (let index = 0; index < count; index += 1) {
      const record = 12 + index * 16;
      if (file.text(record, 4, 1) === tag) return read(file, file.u32(record + 8));
    }
    return null;
  } catch {
    // Cut short, or no font at all: both end in a read past the file's end.
    return null;
  }
}

function isUnicode(platform: number, encoding: number): boolean {
  return platform === 0 || (platform === 3 && (encoding === 1 || encoding === 10));
}

/** Bytes per character in a name record, or null for an encoding that isn't read. */
function characterSize(platform: number, encoding: number): 1 | 2 | null {
  if (isUnicode(platform, encoding)) return 2;
  return platform === 1 && encoding === 0 ? 1 : null;
}

/** The first Unicode subtable of format 12, else the first of format 4. */
function findCharacterMap(file: FontFile, table: number): { format: number; at: number } | null {
  let found: { format: number; at: number } | null = null;
  const count = file.u16(table + 2);
  for (let index = 0; index < count; index += 1) {
    const record = table + 4 + index * 8;
    if (!isUnicode(file.u16(record), file.u16(record + 2))) continue;
    const at = table + file.u32(record + 4);
    const format = file.u16(at);
    if (format === 12) return { format, at };
    if (format === 4) found ??= { format, at };
  }
  return found;
}

function markGroups(file: FontFile, map: number, isDrawn: Uint8Array): void {
  const count = file.u32(map + 12);
  for (let index = 0; index < count; index += 1) {
    const group = map + 16 + index * 12;
    const first = file.u32(group);
    const last = Math.min(file.u32(group + 4), first + MAX_CODES_PER_GROUP - 1, LAST_CODE_POINT);
    file.spend(last - first + 1);
    if (first <= last) isDrawn.fill(1, first, last + 1);
  }
}

function markSegments(file: FontFile, map: number, isDrawn: Uint8Array): void {
  const arraySize = file.u16(map + 6);
  const ends = map + 14;
  const starts = ends + arraySize + 2;
  const deltas = starts + arraySize;
  const rangeOffsets = deltas + arraySize;
  for (let offset = 0; offset < arraySize; offset += 2) {
    const start = file.u16(starts + offset);
    const end = Math.min(file.u16(ends + offset), 0xfffe);
    const delta = file.u16(deltas + offset);
    const rangeOffset = file.u16(rangeOffsets + offset);
    file.spend(end - start + 1);
    for (let code = start; code <= end; code += 1) {
      // The offset counts from where it stands itself.
      const glyph = rangeOffset === 0 ? code : file.u16(rangeOffsets + offset + rangeOffset + 2 * (code - start));
      const isMissing = rangeOffset !== 0 && glyph === 0;
      if (!isMissing && ((glyph + delta) & 0xffff) !== 0) isDrawn[code] = 1;
    }
  }
}
