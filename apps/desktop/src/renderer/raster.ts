import { canvasOf, jpegOf, layPaperBeneath, type model } from "@wenucraft/canvas-engine";
import type { Size } from "@wenucraft/design-format";
import { givingSurfacesBack } from "./own-surfaces";
import { hideBeneathPictures } from "./svg/beneath-pictures";
import { fillBleed } from "./svg/bleed/fill-bleed";
import { endingAtCut } from "./svg/bleed/ending-at-cut";
import { undoAll } from "./svg/overrides";
import { withoutPageColour } from "./svg/page-colour";

/** The drawn page as a small JPEG on white, at most `maxDim` pixels on its longer side and never larger than drawn. */
export function thumbnail(maxDim: number, quality = 0.82): string {
  const source = drawnSurface(maxDim);
  const scale = Math.min(1, maxDim / Math.max(source.width, source.height));
  const [small, ctx] = canvasOf(Math.max(1, Math.round(source.width * scale)), Math.max(1, Math.round(source.height * scale)));
  ctx.fillStyle = "#ffffff";
  ctx.fillRect(0, 0, small.width, small.height);
  ctx.imageSmoothingQuality = "high";
  ctx.drawImage(source, 0, 0, small.width, small.height);
  return small.toDataURL("image/jpeg", quality);
}

/** The page as it was drawn; one too large for any surface is drawn again, smaller. */
function drawnSurface(atLeast: number): HTMLCanvasElement {
  const canvas = drawnPage();
  const { width, height } = canvas.lowerCanvasEl;
  return canvas.getContext().isContextLost() ? pixelsOf(canvas, (2 * atLeast) / Math.max(width, height)) : canvas.lowerCanvasEl;
}

/**
 * The drawn page as a picture of the page's size × `multiplier`, or just `size`, whatever the window's size, with so many pixels of `bleed` around it.
 * Only a `transparent` PNG is see-through where the page has no colour.
 */
export async function rasterize(multiplier: number, format: "png" | "jpeg", quality = 0.92, transparent = false, bleed = 0, size?: Size): Promise<string> {
  const canvas = drawnPage();
  const draw = () => pixelsOf(canvas, multiplier, bleed, size);
  if (transparent && format === "png") return withoutPageColour(canvas, draw).toDataURL("image/png");

  const picture = draw();
  // The board is white there, too.
  layPaperBeneath(picture.getContext("2d")!);
  if (format === "png") return picture.toDataURL();
  const file = await jpegOf(picture, quality);
  return file ? addressOf(file) : "data:,";
}

/** An address that holds the file. */
function addressOf(file: Blob): Promise<string> {
  const reader = new FileReader();
  reader.readAsDataURL(file);
  return new Promise((done, fail) => {
    reader.onload = () => done(reader.result as string);
    reader.onerror = () => fail(reader.error);
  });
}

function pixelsOf(canvas: model.Canvas, multiplier: number, bleed = 0, size?: Size): HTMLCanvasElement {
  const margin = bleed / multiplier;
  const { width, height } = size ?? { width: canvas.zun_canvas_width * multiplier, height: canvas.zun_canvas_height * multiplier };
  // A drawing surface cuts fractions of a pixel off: half a pixel more makes it a rounding.
  const side = (pixels: number) => (Math.round(pixels) + 0.5) / multiplier + 2 * margin;
  const area = { left: -margin, top: -margin, width: side(width), height: side(height) };
  const show = hideBeneathPictures(canvas.getObjects());
  const endings = margin > 0 ? endingAtCut(canvas, margin) : [];
  const undo = undoAll([show, fillBleed(endings, canvas, margin)]);
  try {
    return givingSurfacesBack(canvas.getObjects(), () => canvas.toCanvasElement(multiplier, area));
  } finally {
    undo();
  }
}

function drawnPage(): model.Canvas {
  const canvas = globalThis.orvaneCanvas;
  if (!canvas) throw new Error("No page has been drawn.");
  return canvas;
}
