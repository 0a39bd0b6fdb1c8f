import type { FabricObject } from "../../model";
import { MAX_SIDE, strokeOutward } from "../../util/surface";
import type { PictureEffects } from "./picture-effects";
import { type Frame, renderEffects } from "./render-effects";

declare module "../../model" {
  interface BaseFabricObject {
    /** The finished bitmap of an element with effects, and what it was made from. */
    __zunEffectsCache?: { key: string; canvas: HTMLCanvasElement };
  }
}

/** Draws an element with its effects; the bitmap is made again only when the element or its size on the screen changes. */
export function drawWithEffects(
  object: FabricObject,
  ctx: CanvasRenderingContext2D,
  effects: PictureEffects,
  drawContent: (ctx: CanvasRenderingContext2D) => void,
  contentKey: string,
): void {
  const frame = frameOf(object, ctx, effects);
  const key = `${contentKey}#${JSON.stringify(effects)}#${frame.W}x${frame.H}`;
  if (object.__zunEffectsCache?.key !== key) {
    object.__zunEffectsCache = { key, canvas: renderEffects(frame, effects, drawContent) };
  }
  const { w, h, reach } = frame;
  ctx.drawImage(object.__zunEffectsCache.canvas, -w / 2 - reach, -h / 2 - reach, w + 2 * reach, h + 2 * reach);
}

function frameOf({ width: w, height: h }: FabricObject, ctx: CanvasRenderingContext2D, { stroke }: PictureEffects): Frame {
  const reach = stroke ? strokeOutward(stroke.width) : 0;
  const { a, b, c, d } = ctx.getTransform();
  const drawn = Math.max(Math.hypot(a, b), Math.hypot(c, d), 0.01);
  const scale = Math.min(drawn, MAX_SIDE / Math.max(w + 2 * reach, h + 2 * reach));
  const pixels = (side: number) => Math.max(1, Math.ceil((side + 2 * reach) * scale));
  return { w, h, reach, scale, W: pixels(w), H: pixels(h) };
}
