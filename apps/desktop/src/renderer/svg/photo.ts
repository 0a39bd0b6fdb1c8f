import { canvasOf, model } from "@wenucraft/canvas-engine";

/** Nobody tells it from the original in print, and without loss a photo would be eight times as long. */
const QUALITY = 0.92;

/** Whether the file at this address is one that lost something already. */
export const isPhoto = (address: string): boolean => /^data:image\/jpeg|\.jpe?g(?:[?#]|$)/i.test(address);

/** A photo that was drawn, as an address that holds it. What shows through in places can't be a JPEG. */
export const photoAsText = (canvas: HTMLCanvasElement): string => canvas.toDataURL(isOpaque(canvas) ? "image/jpeg" : "image/png", QUALITY);

/** A stored picture in a form that every program reads; `isLossy`, as a photo. */
export async function redrawn(address: string, isLossy: boolean): Promise<string> {
  const picture = await model.util.loadImage(address, { crossOrigin: "anonymous" });
  const canvas = drawn(picture);
  return isLossy ? photoAsText(canvas) : canvas.toDataURL();
}

/** A larger drawing surface stays empty. */
const MOST_PIXELS = 16_384 ** 2;

/** As large as it is; what no surface holds, as large as one can be. */
function drawn(picture: HTMLImageElement): HTMLCanvasElement {
  const { naturalWidth: width, naturalHeight: height } = picture;
  const scale = Math.min(1, Math.sqrt(MOST_PIXELS / (width * height)));
  const [canvas, ctx] = canvasOf(Math.floor(width * scale), Math.floor(height * scale));
  ctx.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas;
}

const ROWS = 256;

/** Looked at in strips: all of a large photo at once would take as much memory again. So many pixels along its `edge` don't count. */
export function isOpaque(picture: HTMLCanvasElement | HTMLImageElement, edge = 0): boolean {
  const canvas = picture instanceof HTMLImageElement ? drawn(picture) : picture;
  const ctx = canvas.getContext("2d")!;
  for (let top = edge; top < canvas.height - edge; top += ROWS) {
    const { data } = ctx.getImageData(edge, top, canvas.width - 2 * edge, Math.min(ROWS, canvas.height - edge - top));
    if (new Uint32Array(data.buffer).some((pixel) => pixel >>> 24 < 255)) return false;
  }
  return true;
}
