import { bySymbol, type Codes } from "./huffman";

const END_OF_FILE = [0xff, 0xd9];

/** Writes tokens in their codes, one after the other: a piece may end in the middle of a byte. */
export class Bits {
  private readonly codes: Uint32Array;
  private bytes = new Uint8Array();
  private held = 0;
  private count = 0;

  constructor(tables: Codes[]) {
    this.codes = Uint32Array.from(tables.flatMap((table) => [...bySymbol(table)]));
  }

  write(tokens: Uint32Array): Uint8Array<ArrayBuffer> {
    // A token has up to 27 bits, and a byte of ones takes two.
    if (this.bytes.length < 8 * tokens.length) this.bytes = new Uint8Array(8 * tokens.length);
    const { codes, bytes } = this;
    let { held, count } = this;
    let length = 0;
    for (const token of tokens) {
      const code = codes[token >>> 16]!;
      let size = 31 - Math.clz32(code);
      let bits = code - (1 << size);
      for (let half = 0; half < 2; half++) {
        held = (held << size) | bits;
        count += size;
        while (count >= 8) {
          count -= 8;
          const byte = (held >>> count) & 255;
          bytes[length++] = byte;
          // Alone, it would begin another part of the file.
          if (byte === 255) bytes[length++] = 0;
        }
        size = (token >>> 16) & 15;
        bits = token & 0xffff;
      }
    }
    [this.held, this.count] = [held, count];
    return bytes.slice(0, length);
  }

  /** The byte that was begun, filled up with ones, and the file's end. */
  end(): Uint8Array<ArrayBuffer> {
    const last = ((this.held << (8 - this.count)) | (255 >> this.count)) & 255;
    if (this.count === 0) return Uint8Array.from(END_OF_FILE);
    return Uint8Array.from(last === 255 ? [last, 0, ...END_OF_FILE] : [last, ...END_OF_FILE]);
  }
}
