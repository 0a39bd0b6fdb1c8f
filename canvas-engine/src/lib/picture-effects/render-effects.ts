import type { FabricObject } from "../../model";
import { MathCanvas } from "../../objects/math-canvas";
import { canvasOf, strokeOutward } from "../../util/surface";
import type { GradientEffect, OutlineEffect, PictureEffects } from "./picture-effects";
import { lay, type PlacedBitmap } from "./placed-bitmap";

type Context = CanvasRenderingContext2D;

/** Draws content with its effects onto a bitmap that has room for them. A known outline is laid beneath it as it is. */
export function renderEffects(
  { width, height }: FabricObject,
  picture: PlacedBitmap,
  { gradient, stroke }: PictureEffects,
  drawContent: (ctx: Context) => void,
  known?: PlacedBitmap,
): { picture: PlacedBitmap; outline?: PlacedBitmap } {
  const ctx = picture.canvas.getContext("2d")!;
  ctx.setTransform(picture.place);
  drawContent(ctx);
  if (gradient) layOver(ctx, gradient, width, height);
  if (!stroke) return { picture };
  const outline = known ?? outlineOf(picture, stroke);
  if (stroke.alone) return { picture: outline };
  ctx.globalCompositeOperation = "destination-over";
  lay(outline, ctx);
  return { picture, outline };
}

/** Paints a gradient where there is content, as opaque as the content is. */
function layOver(ctx: Context, gradient: GradientEffect, w: number, h: number) {
  ctx.save();
  ctx.globalCompositeOperation = "source-atop";
  ctx.globalAlpha = gradient.opacity;
  ctx.fillStyle = gradientFor(ctx, gradient, w, h);
  // To beyond the picture: of a pixel that it covers in part, the gradient covers all.
  ctx.fillRect(-w, -h, 2 * w, 2 * h);
  ctx.restore();
}

/** The gradient in the space of a box around its centre. */
function gradientFor(ctx: Context, { style, start, middle, end, angle }: GradientEffect, w: number, h: number): CanvasGradient {
  const linear = style === "linear" || style === "linear_3_colors";
  const gradient = linear ? linearGradient(ctx, angle, w, h) : ctx.createRadialGradient(0, 0, w, 0, 0, Math.max(0, (angle * w) / 360));
  gradient.addColorStop(0, start);
  if (style === "linear_3_colors") gradient.addColorStop(0.5, middle);
  gradient.addColorStop(1, end);
  return gradient;
}

function linearGradient(ctx: Context, angle: number, w: number, h: number) {
  const { x1, y1, x2, y2 } = MathCanvas.getLinePositionsByAngle(angle, w, h);
  return ctx.createLinearGradient(x1 - w / 2, y1 - h / 2, x2 - w / 2, y2 - h / 2);
}

/** Stamps the picture's silhouette around it, in rings that leave no gaps within a wide outline. */
function outlineOf({ canvas: picture, place }: PlacedBitmap, { width: wide, color, opacity = 1 }: OutlineEffect): PlacedBitmap {
  const { width, height } = picture;
  const [silhouette, tint] = canvasOf(width, height);
  tint.drawImage(picture, 0, 0);
  tint.globalCompositeOperation = "source-in";
  tint.fillStyle = color;
  tint.fillRect(0, 0, width, height);

  const [canvas, ctx] = canvasOf(width, height);
  const { a, b, c, d } = place;
  const reach = strokeOutward(wide);
  const radius = reach * Math.max(Math.hypot(a, b), Math.hypot(c, d));
  const stamps = Math.min(64, Math.max(16, Math.ceil(2 * radius)));
  for (const ring of radius > 3 ? [1, 0.66, 0.33] : [1]) {
    for (let i = 0; i < stamps; i++) {
      const angle = (i / stamps) * 2 * Math.PI;
      const [x, y] = [Math.cos(angle) * reach * ring, Math.sin(angle) * reach * ring];
      ctx.drawImage(silhouette, a * x + c * y, b * x + d * y);
    }
  }
  if (opacity < 1) {
    // All of it at once: the stamps lie over each other.
    ctx.globalCompositeOperation = "destination-in";
    ctx.globalAlpha = opacity;
    ctx.fillRect(0, 0, width, height);
  }
  return { canvas, place };
}
