import { drawAlone, effectsOf, isPattern, model, withProps } from "@wenucraft/canvas-engine";
import { isOpaque, isPhoto } from "./photo";
import { writeAsPicture } from "./write-as-picture";

/** Whether an element is a photo, and nothing lies on it or shines through. */
export const hidesWhatIsBeneath = (object: model.FabricObject): boolean => object instanceof model.FabricImage && isPhoto(object.getSrc()) && isSolid(object);

/** The same of a picture of any kind. */
export function isSolid(picture: model.FabricImage): boolean {
  const { _element: pixels, opacity, stroke, zunStyles } = picture;
  if (isPattern(picture) || opacity !== 1 || stroke || effectsOf(zunStyles)?.gradient) return false;
  if (pixels instanceof HTMLImageElement) return isPhoto(picture.getSrc()) || isOpaque(pixels);
  return pixels instanceof HTMLCanvasElement && isOpaque(pixels);
}

/** Only the outline and the shadows of such a photo are drawn, and it lies on top as it is: drawn along, it would be many times as long. */
export function writeOnTop(photo: model.FabricObject, multiplier?: number): string {
  const asStored = withProps(photo, { shadow: null }, () => model.FabricObject.prototype.toSVG.call(photo));
  const written = writeAsPicture(photo, multiplier, (objects, area, scale) => {
    const drawn = drawAlone(objects, area, scale);
    paintOver(drawn, withProps(photo, { shadow: null, zunStyles: {}, dirty: true }, () => drawAlone(objects, area, scale)));
    return drawn;
  }, asStored);
  photo.dirty = true;
  return written;
}

/** How many pixels of the photo stay beneath it along its edge, so that no seam shows. */
const SEAM = 4;

/** Gives what will be hidden one colour. */
function paintOver(drawn: HTMLCanvasElement, hidden: HTMLCanvasElement): void {
  const inner = hidden.getContext("2d")!;
  inner.resetTransform();
  inner.globalCompositeOperation = "destination-in";
  for (const [x, y] of [[SEAM, 0], [-SEAM, 0], [0, SEAM], [0, -SEAM]] as const) inner.drawImage(hidden, x, y);
  inner.globalCompositeOperation = "source-in";
  inner.fillRect(0, 0, hidden.width, hidden.height);
  const ctx = drawn.getContext("2d")!;
  ctx.resetTransform();
  ctx.globalCompositeOperation = "source-over";
  ctx.drawImage(hidden, 0, 0);
}
