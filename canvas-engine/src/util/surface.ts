/** The longest side, in device pixels, of a surface that picture effects are drawn on. */
export const MAX_SIDE = 8192;

/** A new off-screen drawing surface and its context. */
export function canvasOf(W: number, H: number): [HTMLCanvasElement, CanvasRenderingContext2D] {
  const canvas = document.createElement("canvas");
  canvas.width = W;
  canvas.height = H;
  return [canvas, canvas.getContext("2d")!];
}

/** How far an outline of that width reaches beyond a picture's edge. */
export const strokeOutward = (width: number): number => Math.max(0, width) / 2;
