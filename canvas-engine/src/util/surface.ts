import { noteWhenEmptied } from "./kept-drawings";

/** The longest side, in device pixels, of a surface that picture effects are drawn on. */
export const MAX_SIDE = 8192;

/** A new off-screen drawing surface and its context. */
export function canvasOf(W: number, H: number): [HTMLCanvasElement, CanvasRenderingContext2D] {
  const canvas = document.createElement("canvas");
  canvas.width = W;
  canvas.height = H;
  noteWhenEmptied(canvas);
  return [canvas, canvas.getContext("2d")!];
}

/** A copy of a picture of that size, at so much of it. */
export function shrunk(picture: CanvasImageSource, { width, height }: { width: number; height: number }, scale: number): HTMLCanvasElement {
  const [copy, ctx] = canvasOf(Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale)));
  ctx.imageSmoothingQuality = "high";
  ctx.drawImage(picture, 0, 0, copy.width, copy.height);
  return copy;
}

/** White where a drawing leaves it open. It comes last: elements blend with their page, and cut into it, not into the paper. */
export function layPaperBeneath(ctx: CanvasRenderingContext2D): void {
  ctx.save();
  ctx.resetTransform();
  ctx.globalAlpha = 1;
  ctx.globalCompositeOperation = "destination-over";
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(0, 0, ctx.canvas.width, ctx.canvas.height);
  ctx.restore();
}

/** How far an outline of that width reaches beyond a picture's edge. */
export const strokeOutward = (width: number): number => Math.max(0, width) / 2;
