import { canvasOf, model } from "@wenucraft/canvas-engine";

/** Nobody tells it from the original in print, and without loss a photo would be eight times as long. */
const QUALITY = 0.92;

/** Whether the file at this address is one that lost something already. */
export const isPhoto = (address: string): boolean => /^data:image\/jpeg|\.jpe?g(?:[?#]|$)/i.test(address);

/** A photo that was drawn, as an address that holds it. What shows through in places can't be a JPEG. */
export const photoAsText = (drawn: HTMLCanvasElement): string => drawn.toDataURL(isOpaque(drawn) ? "image/jpeg" : "image/png", QUALITY);

/** A stored picture in a form that every program reads; `isLossy`, as a photo. */
export async function redrawn(address: string, isLossy: boolean): Promise<string> {
  const picture = await model.util.loadImage(address, { crossOrigin: "anonymous" });
  const [canvas, ctx] = canvasOf(picture.naturalWidth, picture.naturalHeight);
  ctx.drawImage(picture, 0, 0);
  return isLossy ? photoAsText(canvas) : canvas.toDataURL();
}

const ROWS = 256;

/** Looked at in strips: all of a large photo at once would take as much memory again. */
export function isOpaque(drawn: HTMLCanvasElement): boolean {
  const ctx = drawn.getContext("2d")!;
  for (let top = 0; top < drawn.height; top += ROWS) {
    const { data } = ctx.getImageData(0, top, drawn.width, Math.min(ROWS, drawn.height - top));
    if (new Uint32Array(data.buffer).some((pixel) => pixel >>> 24 < 255)) return false;
  }
  return true;
}
