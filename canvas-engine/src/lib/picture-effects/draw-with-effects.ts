import type { FabricObject } from "../../model";
import { keptDrawings } from "../../util/kept-drawings";
import { MAX_SIDE, strokeOutward } from "../../util/surface";
import type { PictureEffects } from "./picture-effects";
import { type Frame, renderEffects } from "./render-effects";

/** What an element with effects looks like, and what that was made from. */
interface Bitmap {
  key: string;
  canvas: HTMLCanvasElement;
}

const finished = keptDrawings(() => new WeakMap<FabricObject, Bitmap>());

/** The bitmaps of an element's further outlines, each under its settings. */
const outlines = keptDrawings(() => new WeakMap<FabricObject, Map<string, Bitmap>>());
const MOST_OUTLINES = 8;

/** Draws an element with its effects; the bitmap is made again only when the element or its size on the screen changes. */
export function drawWithEffects(
  object: FabricObject,
  ctx: CanvasRenderingContext2D,
  effects: PictureEffects,
  drawContent: (ctx: CanvasRenderingContext2D) => void,
  contentKey: string,
): void {
  const frame = frameOf(object, ctx, effects);
  const settings = JSON.stringify(effects);
  const key = `${contentKey}#${settings}#${frame.W}x${frame.H}`;
  const before = effects.stroke?.alone ? outlines().get(object)?.get(settings) : finished().get(object);
  const bitmap = before?.key === key ? before : { key, canvas: renderEffects(frame, effects, drawContent) };
  if (effects.stroke?.alone) keepOutline(object, settings, bitmap);
  else finished().set(object, bitmap);
  const { w, h, reach } = frame;
  ctx.drawImage(bitmap.canvas, -w / 2 - reach, -h / 2 - reach, w + 2 * reach, h + 2 * reach);
}

function keepOutline(object: FabricObject, settings: string, bitmap: Bitmap) {
  const kept = outlines().get(object) ?? new Map<string, Bitmap>();
  outlines().set(object, kept);
  kept.delete(settings);
  kept.set(settings, bitmap);
  // While a width is tried out, each step leaves one behind.
  if (kept.size > MOST_OUTLINES) kept.delete(kept.keys().next().value!);
}

function frameOf({ width: w, height: h }: FabricObject, ctx: CanvasRenderingContext2D, { stroke }: PictureEffects): Frame {
  const reach = stroke ? strokeOutward(stroke.width) : 0;
  const { a, b, c, d } = ctx.getTransform();
  const drawn = Math.max(Math.hypot(a, b), Math.hypot(c, d), 0.01);
  const scale = Math.min(drawn, MAX_SIDE / Math.max(w + 2 * reach, h + 2 * reach));
  const pixels = (side: number) => Math.max(1, Math.round((side + 2 * reach) * scale));
  return { w, h, reach, scale, W: pixels(w), H: pixels(h) };
}
