/** The places of a block's 64 values in the order of the file: from the coarse to the fine, to and fro. */
const ORDER = Uint8Array.from([...Array(64).keys()].sort((a, b) => rank(a) - rank(b)));

function rank(place: number): number {
  const [x, y] = [place & 7, place >> 3];
  return 8 * (x + y) + ((x + y) % 2 ? y : x);
}

/** By so much the transform makes each wave too large. */
const EXCESS = [...Array(8).keys()].map((wave) => Math.sqrt(8) * (wave ? Math.SQRT2 * Math.cos((wave * Math.PI) / 16) : 1));

/** How far brightness reaches, and how far blue and red can be from it. */
const REACH = [1, 1.772, 1.402];

/** Eight by eight pixels at a time, as waves in whole numbers. Most are 0: fine details that nobody sees. */
export class Blocks {
  /** Of the last pixels taken: their brightness, and how much bluer and redder they are than grey. */
  readonly channels = [new Int16Array(64), new Int16Array(64), new Int16Array(64)] as const;
  private readonly values = [new Float64Array(64), new Float64Array(64), new Float64Array(64)] as const;
  private readonly shares: Float64Array[];

  /** `steps` are how finely each wave is told apart, in brightness and in colour. */
  constructor([light, colour]: Uint8Array[]) {
    this.shares = [light!, colour!, colour!].map((steps, channel) =>
      Float64Array.from(ORDER, (place, at) => 1 / (REACH[channel]! * steps[at]! * EXCESS[place & 7]! * EXCESS[place >> 3]!)));
  }

  /** Beyond the picture's edges, its last pixels go on. False where it is see-through, as it is after the browser has emptied it. */
  take(pixels: Uint32Array, width: number, left: number, top: number): boolean {
    const [light, blue, red] = this.values;
    const first = pixels[top * width + left]!;
    const bottom = pixels.length / width - 1;
    let differences = 0;
    for (let place = 0; place < 64; ) {
      const row = Math.min(top + (place >> 3), bottom) * width;
      for (let x = left; x < left + 8; x++, place++) {
        const pixel = pixels[row + Math.min(x, width - 1)]!;
        differences |= pixel ^ first;
        const r = pixel & 255;
        const b = (pixel >> 16) & 255;
        const y = 0.299 * r + 0.587 * ((pixel >> 8) & 255) + 0.114 * b;
        light[place] = y - 128;
        blue[place] = b - y;
        red[place] = r - y;
      }
    }
    for (let channel = 0; channel < 3; channel++) {
      const [values, shares, rounded] = [this.values[channel]!, this.shares[channel]!, this.channels[channel]!];
      if (differences) round(values, shares, rounded);
      else rounded.fill(0)[0] = Math.round(64 * values[0]! * shares[0]!);
    }
    return first >>> 24 === 255;
  }
}

function round(values: Float64Array, shares: Float64Array, rounded: Int16Array): void {
  for (let row = 0; row < 64; row += 8) transform(values, row, 1);
  for (let column = 0; column < 8; column++) transform(values, column, 8);
  // Math.round takes several times as long.
  for (let at = 0; at < 64; at++) rounded[at] = ((values[ORDER[at]!]! * shares[at]! + 32768.5) | 0) - 32768;
}

const COS = Math.cos(Math.PI / 8);
const SIN = Math.sin(Math.PI / 8);

/** Eight values as the waves that they are made of: the fast cosine transform known as AAN. */
function transform(values: Float64Array, at: number, step: number): void {
  const last = at + 7 * step;
  const a = values[at]! + values[last]!;
  const b = values[at + step]! + values[last - step]!;
  const c = values[at + 2 * step]! + values[last - 2 * step]!;
  const d = values[at + 3 * step]! + values[last - 3 * step]!;
  const e = values[at]! - values[last]!;
  const f = values[at + step]! - values[last - step]!;
  const g = values[at + 2 * step]! - values[last - 2 * step]!;
  const h = values[at + 3 * step]! - values[last - 3 * step]!;

  const turn = (a - d + b - c) * Math.SQRT1_2;
  values[at] = a + d + b + c;
  values[at + 4 * step] = a + d - b - c;
  values[at + 2 * step] = a - d + turn;
  values[at + 6 * step] = a - d - turn;

  const middle = (f + g) * Math.SQRT1_2;
  const low = COS * (g + h) - SIN * (e + f);
  const high = SIN * (g + h) + COS * (e + f);
  values[at + step] = e + middle + high;
  values[last] = e + middle - high;
  values[at + 5 * step] = e - middle + low;
  values[at + 3 * step] = e - middle - low;
}
