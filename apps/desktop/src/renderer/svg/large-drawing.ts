import { model } from "@wenucraft/canvas-engine";
import { drawingAt } from "./drawing-at";

/** What most programs have room for, also where a drawing is repeated. */
const LONGEST_SIDE = 4096;

/**
 * The drawing at this address, saying that it is as large as the address tells. Drawing programs turn a drawing inside a file into as
 * many pixels as it says it has: an icon has sixteen a side. Null for one that is large, and for one with lines that don't grow along.
 */
export async function largeDrawing(address: string): Promise<string | null> {
  const drawing = await drawingAt(address);
  if (!drawing || drawing.outerHTML.includes("non-scaling-stroke")) return null;
  const { naturalWidth, naturalHeight } = await model.util.loadImage(address);
  // The browser tells whole pixels only.
  const width = drawing.width.baseVal.value || naturalWidth;
  const height = drawing.height.baseVal.value || naturalHeight;
  const scale = Math.min(LONGEST_SIDE, Number(/#(\d+)$/.exec(address)?.[1])) / Math.max(width, height);
  if (!(scale > 1)) return null;
  if (!drawing.hasAttribute("viewBox")) drawing.setAttribute("viewBox", `0 0 ${width} ${height}`);
  for (const [side, length] of [["width", width], ["height", height]] as const) {
    drawing.setAttribute(side, `${length * scale}`);
    // To some programs, that is the one that counts.
    drawing.style.removeProperty(side);
  }
  return new XMLSerializer().serializeToString(drawing);
}
