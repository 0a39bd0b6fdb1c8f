import { MathCanvas } from "../../objects/math-canvas";
import { canvasOf } from "../../util/surface";
import type { GradientEffect, OutlineEffect, PictureEffects } from "./picture-effects";

type Context = CanvasRenderingContext2D;

/** Where the bitmap of an element with effects stands: its box, the outline's reach, and pixels per unit. */
export interface Frame {
  w: number;
  h: number;
  reach: number;
  scale: number;
  W: number;
  H: number;
}

/** Draws content with its effects onto a new bitmap. */
export function renderEffects(frame: Frame, { gradient, stroke }: PictureEffects, drawContent: (ctx: Context) => void): HTMLCanvasElement {
  const { w, h, reach, scale, W, H } = frame;
  const [base, ctx] = canvasOf(W, H);
  // Filled to its edges: a part of a pixel that stayed empty would show as a light line.
  ctx.setTransform(W / (w + 2 * reach), 0, 0, H / (h + 2 * reach), W / 2, H / 2);
  drawContent(ctx);
  if (gradient) layOver(ctx, gradient, w, h);
  return stroke ? outlined(base, stroke, reach * scale) : base;
}

/** Paints a gradient where there is content, as opaque as the content is. */
function layOver(ctx: Context, gradient: GradientEffect, w: number, h: number) {
  ctx.save();
  ctx.globalCompositeOperation = "source-atop";
  ctx.globalAlpha = gradient.opacity;
  ctx.fillStyle = gradientFor(ctx, gradient, w, h);
  ctx.fillRect(-w / 2, -h / 2, w, h);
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
function outlined(picture: HTMLCanvasElement, { color, opacity = 1, alone }: OutlineEffect, radius: number): HTMLCanvasElement {
  const { width, height } = picture;
  const [silhouette, tint] = canvasOf(width, height);
  tint.drawImage(picture, 0, 0);
  tint.globalCompositeOperation = "source-in";
  tint.fillStyle = color;
  tint.fillRect(0, 0, width, height);

  const [result, ctx] = canvasOf(width, height);
  const stamps = Math.min(64, Math.max(16, Math.ceil(2 * radius)));
  for (const ring of radius > 3 ? [1, 0.66, 0.33] : [1]) {
    for (let i = 0; i < stamps; i++) {
      const a = (i / stamps) * 2 * Math.PI;
      ctx.drawImage(silhouette, Math.cos(a) * radius * ring, Math.sin(a) * radius * ring);
    }
  }
  if (opacity < 1) {
    // All of it at once: the stamps lie over each other.
    ctx.globalCompositeOperation = "destination-in";
    ctx.globalAlpha = opacity;
    ctx.fillRect(0, 0, width, height);
    ctx.globalCompositeOperation = "source-over";
    ctx.globalAlpha = 1;
  }
  if (!alone) ctx.drawImage(picture, 0, 0);
  return result;
}
