/** The longest side, in device pixels, of a surface that picture effects are drawn on. */
export const MAX_SIDE = 8192;

/** A new off-screen drawing surface and its context. */
export function canvasOf(W: number, H: number): [HTMLCanvasElement, CanvasRenderingContext2D] {
  const canvas = document.createElement("canvas");
  canvas.width = W;
  canvas.height = H;
  return [canvas, canvas.getContext("2d")!];
}

/** A copy of a picture of that size, at so much of it. */
export function shrunk(picture: CanvasImageSource, { width, height }: { width: number; height: number }, scale: number): HTMLCanvasElement {
  const [copy, ctx] = canvasOf(Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale)));
  ctx.imageSmoothingQuality = "high";
  ctx.drawImage(picture, 0, 0, copy.width, copy.height);
  return copy;
}

const emptied = new WeakSet<EventTarget>();
const noteEmptied = ({ target }: Event) => emptied.add(target!);

/** For a surface that is drawn from later: the browser empties them all when a graphics driver restarts. */
export function toKeep(surface: HTMLCanvasElement): HTMLCanvasElement {
  surface.addEventListener("contextlost", noteEmptied);
  return surface;
}

/** Whether one that was kept is still as it was made. */
export const hasPixels = <T extends EventTarget>(surface: T | undefined): surface is T => surface !== undefined && !emptied.has(surface);

/** How far an outline of that width reaches beyond a picture's edge. */
export const strokeOutward = (width: number): number => Math.max(0, width) / 2;
