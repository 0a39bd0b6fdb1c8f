import { model, withMembers } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { keepPicture } from "./blurred";
import { drawingIn, whileLaidOut } from "./laid-out";
import { partsIn, partsOf } from "./parts";
import { hasFewTiles } from "./pattern";
import { picturesIn } from "./picture";
import { onScreen } from "./place";
import { within } from "./within";

/** The longer side, as in the shapes that come with the editor: its shadows and further outlines count in these units. */
const SIDE = 100;

/** Of what is laid on others. */
const MOST = { parts: 20_000, letters: 3_000_000, pixels: 40_000_000 };

export interface Drawing {
  /** What is to be seen of it, from the bottom. */
  parts: PageObject[];
  /** What designs can't show of it, in words for the person. */
  missing: string[];
}

export async function readDrawing(file: string): Promise<Drawing> {
  const drawing = drawingIn(file);
  if (!drawing) return { parts: [], missing: [] };
  const missing = new Set<string>();
  const pictures = await picturesIn(drawing);
  // Each photo may stand there once.
  const left = { ...MOST, letters: [...pictures.keys()].reduce((sum, { length }) => sum + length, MOST.letters) };
  const parts = whileLaidOut(drawing, () => {
    const { width, height } = drawing.getBoundingClientRect();
    const toSide = new DOMMatrix().scale(SIDE / (Math.max(width, height) || SIDE));
    // Without a size of its own, a drawing has no frame that could cut it.
    const hasFrame = drawing.hasAttribute("viewBox") || !(drawing.getAttribute("width") ?? "100%").endsWith("%");
    const frame = hasFrame ? { left: 0, top: 0, width: toSide.a * width, height: toSide.d * height } : null;
    const parts = partsOf(drawing, { pictures, frame, partsIn, open: [], left, missing, hasFewTiles: hasFewTiles(drawing), tiles: new Map(), place: (element) => toSide.multiply(onScreen(element)) });
    if (!frame) return parts;
    const seen = within(new model.Path(`M0 0H${frame.width}V${frame.height}H0Z`, { strokeWidth: 0 }), parts);
    // Some people draw beside the page, and see it all in their drawing program.
    return seen.length > 0 ? seen : parts;
  });
  await Promise.all(withMembers(parts).map(keepPicture));
  return { parts, missing: [...missing] };
}
