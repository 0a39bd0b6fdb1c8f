/** The open fonts that the example designs use, read from their packages as plain TrueType files. */
import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { inflateSync } from "node:zlib";
import { create, type Font } from "fontkit";

export interface SeedFont {
  /** The id under which texts name it. */
  id: string;
  ref: string;
  bytes: Uint8Array;
  /** Width of a text in pixels. */
  measure(text: string, size: number, letterSpacing: number): number;
}

export type Cut = `${number}` | `${number}i`;

const require = createRequire(import.meta.url);
const loaded = new Map<string, SeedFont>();

/** The font that a text names, once `font` has read it. */
export const fontById = (id: string) => [...loaded.values()].find((font) => font.id === id);

/** For example `font("Josefin Sans", "600")` or `font("Cormorant Garamond", "400i")`. */
export function font(family: string, cut: Cut = "400"): SeedFont {
  const key = `${family} ${cut}`;
  const known = loaded.get(key);
  if (known) return known;
  const name = family.toLowerCase().replaceAll(" ", "-");
  const file = `${name}-latin-${parseInt(cut)}-${cut.endsWith("i") ? "italic" : "normal"}.woff`;
  const bytes = unpackWoff(readFileSync(require.resolve(`@fontsource/${name}/files/${file}`)));
  const hash = createHash("sha256").update(bytes).digest("hex");
  const shape = create(Buffer.from(bytes)) as Font;
  const made: SeedFont = {
    id: `zunFont${hash.slice(0, 24)}`,
    ref: `assets/fonts/${hash}.ttf`,
    bytes,
    measure: (text, size, letterSpacing) => (shape.layout(text).advanceWidth / shape.unitsPerEm) * size + letterSpacing * text.length,
  };
  loaded.set(key, made);
  return made;
}

/** A WOFF file is a TrueType file whose tables are deflated one by one. */
function unpackWoff(woff: Buffer): Uint8Array {
  const count = woff.readUInt16BE(12);
  const tables = Array.from({ length: count }, (_, i) => {
    const at = 44 + i * 20;
    const [offset, packed, length] = [woff.readUInt32BE(at + 4), woff.readUInt32BE(at + 8), woff.readUInt32BE(at + 12)];
    const data = woff.subarray(offset, offset + packed);
    return { tag: woff.subarray(at, at + 4), checksum: woff.readUInt32BE(at + 16), data: packed < length ? inflateSync(data) : data };
  });
  const power = 2 ** Math.floor(Math.log2(count));
  const header = Buffer.alloc(12 + count * 16);
  woff.copy(header, 0, 4, 8);
  header.writeUInt16BE(count, 4);
  header.writeUInt16BE(power * 16, 6);
  header.writeUInt16BE(Math.log2(power), 8);
  header.writeUInt16BE((count - power) * 16, 10);
  const body: Buffer[] = [];
  let offset = header.length;
  tables.forEach(({ tag, checksum, data }, i) => {
    const at = 12 + i * 16;
    tag.copy(header, at);
    header.writeUInt32BE(checksum, at + 4);
    header.writeUInt32BE(offset, at + 8);
    header.writeUInt32BE(data.length, at + 12);
    const padded = Buffer.alloc(Math.ceil(data.length / 4) * 4);
    data.copy(padded);
    body.push(padded);
    offset += padded.length;
  });
  return Buffer.concat([header, ...body]);
}
