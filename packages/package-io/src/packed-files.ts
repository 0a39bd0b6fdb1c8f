import type AdmZip from "adm-zip";
import { crc32, inflateRawSync } from "node:zlib";
import { WenuFormatError } from "./package";

const DEFLATED = 8;

/** Pictures, fonts and clips hardly shrink in an archive: what grows like this was made to fill the memory. */
const SUSPICIOUS = { bytes: 500_000_000, growth: 50 };

/** The files of an archive by their names. Each is unpacked when it is asked for, and kept by nobody. */
export class PackedFiles extends Map<string, Buffer> {
  constructor(private readonly packed: ReadonlyMap<string, AdmZip.IZipEntry>) {
    super();
  }

  override get size(): number {
    return this.packed.size;
  }

  override has(name: string): boolean {
    return this.packed.has(name);
  }

  override get(name: string): Buffer | undefined {
    const entry = this.packed.get(name);
    return entry && contentOf(entry);
  }

  override keys(): MapIterator<string> {
    return this.packed.keys() as MapIterator<string>;
  }

  override *entries(): MapIterator<[string, Buffer]> {
    for (const [name, entry] of this.packed) yield [name, contentOf(entry)];
  }

  override *values(): MapIterator<Buffer> {
    for (const [, content] of this.entries()) yield content;
  }

  override forEach(callback: (content: Buffer, name: string, files: Map<string, Buffer>) => void, self?: unknown): void {
    for (const [name, content] of this.entries()) callback.call(self, content, name, this);
  }

  override [Symbol.iterator](): MapIterator<[string, Buffer]> {
    return this.entries();
  }

  within(prefix: string): PackedFiles {
    return new PackedFiles(new Map([...this.packed].filter(([name]) => name.startsWith(prefix))));
  }

  /** Before anything is unpacked. */
  refuseBomb(packageBytes: number): void {
    const unpacked = [...this.packed.values()].reduce((sum, { header }) => sum + header.size, 0);
    if (unpacked > SUSPICIOUS.bytes && unpacked > packageBytes * SUSPICIOUS.growth) {
      throw new WenuFormatError("it would take more memory than any design needs, and was not opened.");
    }
  }
}

/** What the zip library's `getData` does, with the system's own checksum: most of an import's time went into that one. */
function contentOf(entry: AdmZip.IZipEntry): Buffer {
  const { method, size, crc, encrypted } = entry.header;
  try {
    if (method !== DEFLATED || encrypted) return entry.getData();
    const data = inflateRawSync(entry.getCompressedData(), { maxOutputLength: Math.max(1, size) });
    if (crc32(data) !== crc) throw new Error(`"${entry.entryName}" is damaged`);
    return data;
  } catch (cause) {
    throw damaged(cause);
  }
}

export const damaged = (cause: unknown) =>
  new WenuFormatError("not a readable .wenu archive: it is damaged or incomplete. Copy or download it again.", { cause });
