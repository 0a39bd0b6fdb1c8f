import { canvasOf, paintedIn } from "@wenucraft/canvas-engine";

/** Cuts a drawing's margins, so many pixels on each side, back to what is painted in them. */
export function trimMargins(drawing: HTMLCanvasElement, margin: number): HTMLCanvasElement {
  const { width, height } = drawing;
  const ctx = drawing.getContext("2d")!;
  const painted = (x: number, y: number, across: number, down: number) => paintedIn(ctx.getImageData(x, y, across, down));
  const left = Math.min(margin, painted(0, 0, margin, height).left);
  const top = Math.min(margin, painted(0, 0, width, margin).top);
  const right = width - margin + Math.max(0, painted(width - margin, 0, margin, height).right);
  const bottom = height - margin + Math.max(0, painted(0, height - margin, width, margin).bottom);
  const [trimmed, onto] = canvasOf(right - left, bottom - top);
  onto.drawImage(drawing, -left, -top);
  return trimmed;
}
