import { type FabricObject, Point, util } from "../model";
import { contentKey } from "../lib/picture-effects/content-key";
import { isOnPixels, lay, type PlacedBitmap } from "../lib/picture-effects/placed-bitmap";
import { mayBeBlurred } from "../objects/sharp-bitmaps";
import { keptDrawings } from "../util/kept-drawings";
import { canvasOf } from "../util/surface";
import { withProps } from "../util/with-props";
import { reachOf } from "./reach";

type Context = CanvasRenderingContext2D;

/** An object with everything behind it, as it looks at one size and angle: it may be drawn again wherever it has moved. */
interface Picture extends PlacedBitmap {
  key: string;
}

const pictures = keptDrawings(() => new WeakMap<FabricObject, Picture>());

/** Larger ones cost more memory than drawing again costs time. */
const MOST_PIXELS = 4_000_000;

/** Shadows and outlines take long to draw: they are drawn again only once the object looks different. */
export function drawOnce(object: FabricObject, ctx: Context, draw: (ctx: Context) => void): void {
  if (!canBeKept(object, ctx)) return draw(ctx);
  const matrix = deviceMatrix(object, ctx);
  const key = keyOf(object, matrix);
  let picture = pictures().get(object);
  if (object.dirty || picture?.key !== key || !(isOnPixels(picture, matrix) || mayBeBlurred(object, ctx))) {
    const made = paint(object, ctx, matrix, draw);
    if (!made) return draw(ctx);
    picture = { key, ...made };
    pictures().set(object, picture);
  }
  ctx.save();
  object.transform(ctx);
  lay(picture, ctx);
  ctx.restore();
}

/** What depends on its surroundings is drawn among them. */
const canBeKept = (object: FabricObject, ctx: Context): boolean =>
  object.visible &&
  !object.clipPath &&
  !object.zunMineType?.includes("video") &&
  (object.globalCompositeOperation || "source-over") === "source-over" &&
  ctx.globalCompositeOperation === "source-over" &&
  ctx.globalAlpha === 1 &&
  ctx.shadowColor === "rgba(0, 0, 0, 0)";

function deviceMatrix(object: FabricObject, ctx: Context): DOMMatrix {
  ctx.save();
  object.transform(ctx);
  const matrix = ctx.getTransform();
  ctx.restore();
  return matrix;
}

function keyOf(object: FabricObject, { a, b, c, d }: DOMMatrix): string {
  const { opacity, shadow, width, height, zunStyles } = object;
  return JSON.stringify([a, b, c, d, opacity, width, height, shadow, zunStyles, contentKey(object)]);
}

function paint(object: FabricObject, ctx: Context, matrix: DOMMatrix, draw: (ctx: Context) => void): PlacedBitmap | null {
  const { left, top, width, height } = areaOf(object, matrix);
  if (!(width * height < MOST_PIXELS)) return null;
  // Whole pixels from where it is now, so that it is as sharp as if drawn there.
  const [x, y] = [Math.floor(left), Math.floor(top)];
  const [canvas, onto] = canvasOf(Math.ceil(width) + 2, Math.ceil(height) + 2);
  onto.imageSmoothingEnabled = ctx.imageSmoothingEnabled;
  onto.setTransform(new DOMMatrix([1, 0, 0, 1, -x, -y]).multiply(ctx.getTransform()));
  const board = object.canvas;
  // It may be beyond the page now and be dragged in later.
  if (board) withProps(board, { skipOffscreen: false }, () => draw(onto));
  else draw(onto);
  return { canvas, place: new DOMMatrix().translate(-x, -y).multiply(matrix) };
}

/** All that the object can reach, in pixels. */
export const areaOn = (ctx: Context, object: FabricObject) => areaOf(object, deviceMatrix(object, ctx));

function areaOf(object: FabricObject, { a, b, c, d, e, f }: DOMMatrix) {
  const [w, h] = [object.width / 2, object.height / 2];
  const corners = [-w, w].flatMap((x) => [-h, h].map((y) => new Point(a * x + c * y + e, b * x + d * y + f)));
  const { left, top, width, height } = util.makeBoundingBoxFromPoints(corners);
  const scale = object.getObjectScaling();
  const pixels = Math.max(Math.hypot(a, b) / scale.x, Math.hypot(c, d) / scale.y);
  const margin = reachOf(object) * pixels + 2;
  return { left: left - margin, top: top - margin, width: width + 2 * margin, height: height + 2 * margin };
}
