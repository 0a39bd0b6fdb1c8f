/** In a block: nothing but zeros from here on, and sixteen of them with more values to come. */
const ONLY_ZEROS = 0x00;
const SIXTEEN_ZEROS = 0xf0;

/** Brightness and colour have symbols of their own, and so have a block's first value and its others. */
const TABLES = [0, 256, 512, 768];

/**
 * What the file says of its blocks, one after the other. A token's upper half is its symbol: how many zeros come before a value, and in
 * how many bits it follows. The lower half has these bits.
 */
export class Tokens {
  private readonly counts = new Uint32Array(4 * 256);
  private readonly before = [0, 0, 0];
  private readonly room: Uint32Array;
  private used = 0;

  /** There is room for so many blocks at a time. */
  constructor(blocks: number) {
    this.room = new Uint32Array(64 * blocks);
  }

  add(block: Int16Array, channel: number): void {
    const first = TABLES[channel === 0 ? 0 : 2]!;
    const others = first + 256;
    // Neighbours are nearly alike: only the difference is told.
    this.put(first, block[0]! - this.before[channel]!);
    this.before[channel] = block[0]!;
    let zeros = 0;
    for (let at = 1; at < 64; at++) {
      const value = block[at]!;
      if (value === 0) zeros++;
      else {
        for (; zeros > 15; zeros -= 16) this.put(others + SIXTEEN_ZEROS, 0);
        this.put(others + 16 * zeros, value);
        zeros = 0;
      }
    }
    if (zeros > 0) this.put(others + ONLY_ZEROS, 0);
  }

  private put(zeros: number, value: number): void {
    const bits = 32 - Math.clz32(Math.abs(value));
    this.counts[zeros + bits]!++;
    // A negative value begins with a 0.
    this.room[this.used++] = ((zeros + bits) << 16) | (value < 0 ? value + (1 << bits) - 1 : value);
  }

  /** Those since the last time. */
  taken(): Uint32Array {
    const tokens = this.room.slice(0, this.used);
    this.used = 0;
    return tokens;
  }

  /** How often each symbol came, table by table. */
  frequencies(): Uint32Array[] {
    return TABLES.map((from) => this.counts.subarray(from, from + 256));
  }
}
