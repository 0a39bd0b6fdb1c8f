import { Bits } from "./bits";
import { Blocks } from "./blocks";
import { browserStart, headOf } from "./head";
import { codesFor } from "./huffman";
import { Tokens } from "./tokens";

/** So many at once stay in the processor's cache. */
const PIXELS = 2 ** 17;

/**
 * A picture without see-through parts as a JPEG file in which every pixel has its own colour. The browser's files have one for four
 * pixels, which turns small letters dull. Null, as from the browser, if there is no picture. It is empty afterwards.
 */
export async function jpegOf(picture: HTMLCanvasElement, quality: number): Promise<Blob | null> {
  const { width, height } = picture;
  const { start, steps } = browserStart(quality);
  if (width * height * steps.length === 0) return null;
  const rows = 8 * Math.ceil(PIXELS / width / 8);
  const strips = takePixels(picture, rows);
  const blocks = new Blocks(steps);
  const tokens = new Tokens((3 * Math.ceil(width / 8) * rows) / 8);
  const pause = pauses();
  const bands: Uint32Array[] = [];
  for (let pixels; (pixels = strips.shift()); ) {
    await pause();
    for (let y = 0; y * width < pixels.length; y += 8) {
      for (let x = 0; x < width; x += 8) {
        if (!blocks.take(pixels, width, x, y)) return null;
        for (let channel = 0; channel < 3; channel++) tokens.add(blocks.channels[channel]!, channel);
      }
    }
    bands.push(tokens.taken());
  }

  const codes = tokens.frequencies().map(codesFor);
  const bits = new Bits(codes);
  const parts: BlobPart[] = [start, headOf(width, height, codes)];
  for (const band of bands) {
    await pause();
    parts.push(bits.write(band));
  }
  return new Blob([...parts, bits.end()], { type: "image/jpeg" });
}

/** All at once, since a graphics driver that restarts empties the picture. It gives way to them: a poster has hundreds of megabytes. */
function takePixels(picture: HTMLCanvasElement, rows: number): Uint32Array[] {
  const { width, height } = picture;
  const ctx = picture.getContext("2d")!;
  const strips = Array.from({ length: Math.ceil(height / rows) }, (_, strip) => {
    const top = strip * rows;
    return new Uint32Array(ctx.getImageData(0, top, width, Math.min(rows, height - top)).data.buffer);
  });
  picture.width = picture.height = 0;
  return strips;
}

/** So long nobody notices that the page doesn't answer. */
const UNNOTICED_MS = 25;

function pauses(): () => Promise<void> {
  let since = performance.now();
  return async () => {
    if (performance.now() - since < UNNOTICED_MS) return;
    await othersTurn();
    since = performance.now();
  };
}

/** A timer would take a second in a window that is out of sight. */
function othersTurn(): Promise<void> {
  const { port1, port2 } = new MessageChannel();
  port2.postMessage(null);
  return new Promise((done) => {
    port1.onmessage = () => {
      port1.close();
      done();
    };
  });
}
