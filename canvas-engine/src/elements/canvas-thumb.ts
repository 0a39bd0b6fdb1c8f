/*
 * Loads a page's record onto a canvas of its own, sized like the page, and answers with a data
 * URL, SVG markup or the loaded objects. Fonts are awaited before anything is loaded, and the
 * canvas is disposed of at the end whether or not loading worked.
 */
import { StaticCanvas, type FabricObject } from "../model";
import { CanvasHelper, type PageContent } from "../loading/canvas-helper";
import { CanvasOverlay } from "../canvas/canvas-overlay";
import { Fonts } from "../loading/fonts";

interface ThumbPage extends PageContent {
  width: number;
  height: number;
}

type Format = "png" | "jpeg" | "svg" | "objects";

const PNG_WIDTH = 500;

async function getThumb(page: ThumbPage, format: "objects"): Promise<FabricObject[]>;
async function getThumb(page: ThumbPage, format?: Exclude<Format, "objects">, quality?: number): Promise<string>;
async function getThumb(page: ThumbPage, format: Format = "png", quality = 0.6): Promise<string | FabricObject[]> {
  const { width, height, objects, backgroundImage } = page;
  await Fonts.awaitFontsLoaded(objects);
  const canvas = new StaticCanvas(undefined, { width, height, enableRetinaScaling: false, renderOnAddRemove: false });
  Object.assign(canvas, { zun_canvas_width: width, zun_canvas_height: height });
  try {
    // JPEG has no transparency: what is empty would come out black.
    const background = page.background || (format === "jpeg" ? "#fff" : page.background);
    await CanvasHelper.loadFromJSONWithVideos(canvas, { objects, background, backgroundImage });
    if (format === "svg") return canvas.toSVG();
    // Taking the objects off first keeps them from being disposed of with the canvas below, so the
    // caller can go on using them.
    if (format === "objects") return canvas.remove(...canvas.getObjects());
    // SVG and objects have already returned here, so only PNG and JPEG can carry the watermark.
    if (globalThis.isInsertWatermask) await CanvasThumb.insertWatermask(canvas);
    // A PNG of a page 1000 wide gets the multiplier 0.5; a JPEG keeps the page's size.
    return canvas.toDataURL({ format, quality, multiplier: format === "png" ? PNG_WIDTH / width : 1 });
  } finally {
    await canvas.dispose();
  }
}

/** Draws pages aside from the board. */
export const CanvasThumb = {
  getThumb,
  insertWatermask: (canvas: StaticCanvas): Promise<true> => CanvasOverlay.setOverlayImage(true, false, canvas),
};
