import type { Font } from "fontkit";
import { outlineOf } from "./glyphs";
import { readableFont } from "./outline-fonts";

/** Words are compared at this size, however large they are written. */
const SIZE = 30;
/** How far beside the letters their shapes may lie. */
const AROUND = [-1, 0, 1];

/** What has been compared: texts repeat their words, and are written once more for each shadow. */
const compared = new WeakMap<Font, Map<string, boolean>>();

/** Whether shapes would show other words than the browser: in some scripts and fonts, the font reader joins letters otherwise, and puts vowel signs over others. */
export function isMisread(family: string, letters: string, rightToLeft: boolean): boolean {
  const font = readableFont(family, SIZE)!;
  const known = compared.get(font) ?? new Map<string, boolean>();
  compared.set(font, known);
  // The marks around part of an Arabic word belong to it: without them, the browser wouldn't join its last letter.
  return letters.split(/[^\p{L}\p{M}\u200c-\u200f]+/u).filter((word) => /\p{M}/u.test(word)).some((word) => {
    if (!known.has(word)) known.set(word, differs(font, family, word, rightToLeft));
    return known.get(word);
  });
}

/** One for all words: new ones would take longer than the comparing. */
let surface: OffscreenCanvasRenderingContext2D | null = null;

function differs(font: Font, family: string, word: string, rightToLeft: boolean): boolean {
  const ctx = (surface ??= new OffscreenCanvas(1, 4 * SIZE).getContext("2d", { willReadFrequently: true })!);
  const { canvas } = ctx;
  const [x, y] = [SIZE, 2 * SIZE];
  const style = `${SIZE}px ${JSON.stringify(family)}`;
  ctx.font = style;
  // This empties it, too, and takes its settings back.
  canvas.width = ctx.measureText(word).width + 2 * SIZE;
  ctx.fill(new Path2D(outlineOf(font, { shown: word, rightToLeft, x, y, size: SIZE, bolder: 0 })));
  // Nothing is left of shapes that lie on their letters.
  ctx.globalCompositeOperation = "destination-out";
  ctx.font = style;
  ctx.textRendering = "geometricPrecision";
  for (const right of AROUND) for (const down of AROUND) ctx.fillText(word, x + right, y + down);
  return new Uint32Array(ctx.getImageData(0, 0, canvas.width, canvas.height).data.buffer).some((pixel) => pixel >>> 24 > 128);
}
