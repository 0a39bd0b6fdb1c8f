import { canvasOf } from "../surface";
import type { Codes } from "./huffman";

/**
 * What the browser's own files of that quality begin with: a place for the resolution, the name of their colours, and how finely
 * brightness and colour are told apart. Nothing, if it can't draw.
 */
export function browserStart(quality: number): { start: Uint8Array<ArrayBuffer>; steps: Uint8Array[] } {
  const [pixel, ctx] = canvasOf(1, 1);
  // The file of an empty surface doesn't name its colours.
  ctx.fillRect(0, 0, 1, 1);
  const url = pixel.toDataURL("image/jpeg", quality);
  const file = Uint8Array.from(atob(url.slice(url.indexOf(",") + 1)), (letter) => letter.charCodeAt(0));
  const steps: Uint8Array[] = [];
  let at = 2;
  // All that describes the picture itself has lower names.
  while (file[at + 1]! >= STEPS) {
    if (file[at + 1] === STEPS) steps.push(file.subarray(at + 5, at + 69));
    at += 2 + 256 * file[at + 2]! + file[at + 3]!;
  }
  return { start: file.slice(0, at), steps };
}

const FRAME = 0xc0;
const CODES = 0xc4;
const SCAN = 0xda;
const STEPS = 0xdb;

/** The rest, up to the picture itself. `codes` are those of brightness and of colour, each for a block's first value and for its others. */
export function headOf(width: number, height: number, codes: Codes[]): Uint8Array<ArrayBuffer> {
  return Uint8Array.from([
    // As many values of each colour as of brightness: 1 × 1.
    ...part(FRAME, [8, height >> 8, height & 255, width >> 8, width & 255, 3, 1, 0x11, 0, 2, 0x11, 1, 3, 0x11, 1]),
    ...codes.flatMap(({ symbols, lengths }, table) => part(CODES, [[0x00, 0x10, 0x01, 0x11][table]!, ...lengths, ...symbols])),
    ...part(SCAN, [3, 1, 0x00, 2, 0x11, 3, 0x11, 0, 63, 0]),
  ]);
}

const part = (name: number, content: number[]) => [0xff, name, (content.length + 2) >> 8, (content.length + 2) & 255, ...content];
