import type { FabricObject } from "../../model";
import { mayBeBlurred } from "../../objects/sharp-bitmaps";
import { keptDrawings } from "../../util/kept-drawings";
import { strokeOutward } from "../../util/surface";
import type { PictureEffects } from "./picture-effects";
import { isAsLarge, isOnPixels, lay, newBitmap, pixelsFor, type PlacedBitmap } from "./placed-bitmap";
import { renderEffects } from "./render-effects";

/** What an element with effects looks like, and what that was made from. */
interface Drawing extends PlacedBitmap {
  key: string;
  /** By itself, while a new one for each step would take too long. */
  outline?: PlacedBitmap;
}

const finished = keptDrawings(() => new WeakMap<FabricObject, Drawing>());

/** An element's further outlines, each under its settings. */
const outlines = keptDrawings(() => new WeakMap<FabricObject, Map<string, Drawing>>());
const MOST_OUTLINES = 8;

/** Seen from near, an outline takes up to seconds, and half a pixel can't be told. */
const isLarge = ({ canvas }: PlacedBitmap) => canvas.width * canvas.height > 2_000_000;

/** Draws an element with its effects; the bitmap is made again only when the element, its size on the screen or its place between pixels changes. */
export function drawWithEffects(
  object: FabricObject,
  ctx: CanvasRenderingContext2D,
  effects: PictureEffects,
  drawContent: (ctx: CanvasRenderingContext2D) => void,
  contentKey: string,
): void {
  const { stroke } = effects;
  const reach = stroke ? strokeOutward(stroke.width) : 0;
  const settings = JSON.stringify(effects);
  const key = `${contentKey}#${settings}#${object.width}x${object.height}`;
  const pixels = pixelsFor(object, ctx, reach);
  const before = stroke?.alone ? outlines().get(object)?.get(settings) : finished().get(object);
  const alike = before?.key === key && isAsLarge(before, pixels) ? before : undefined;
  const isChanging = object.canvas?.zunIsChanging === true;
  const keepsOutline = isChanging || (alike !== undefined && isLarge(alike));
  // Nobody sees it of an outline that is on its way, either.
  const mayBlur = mayBeBlurred(object, ctx) || (keepsOutline && stroke?.alone);
  const isSharp = alike && isOnPixels(alike, pixels) && (keepsOutline || !alike.outline);
  let drawing = alike;
  if (!drawing || !(mayBlur || isSharp)) {
    const { picture, outline } = renderEffects(object, newBitmap(object, pixels, reach), effects, drawContent, keepsOutline ? alike?.outline : undefined);
    drawing = { key, ...picture, ...((isChanging || isLarge(picture)) && { outline }) };
  }
  if (stroke?.alone) keepOutline(object, settings, drawing);
  else finished().set(object, drawing);
  lay(drawing, ctx);
}

function keepOutline(object: FabricObject, settings: string, drawing: Drawing) {
  const kept = outlines().get(object) ?? new Map<string, Drawing>();
  outlines().set(object, kept);
  kept.delete(settings);
  kept.set(settings, drawing);
  // While a width is tried out, each step leaves one behind.
  if (kept.size > MOST_OUTLINES) kept.delete(kept.keys().next().value!);
}
