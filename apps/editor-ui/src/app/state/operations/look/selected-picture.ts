import { type Area, drawAlone, reachOf } from "@wenucraft/canvas-engine";
import type { Editing, PageCanvas } from "../../editing/editing";
import { labelFor } from "../../editing/label";
import { trimMargins } from "./trim-margins";

/** What is selected, as the picture that it would make. */
export interface SelectedPicture {
  name: string;
  /** Its box on the page, in whole pixels. */
  width: number;
  height: number;
}

export function readSelectedPicture(canvas: PageCanvas | null): SelectedPicture | null {
  const object = canvas?.getActiveObject();
  if (!object) return null;
  object.setCoords();
  const { width, height } = object.getBoundingRect();
  const count = canvas!.getActiveObjects().length;
  return {
    name: count > 1 ? `${count} elements together` : labelFor(object) || "Element",
    width: Math.max(1, Math.round(width)),
    height: Math.max(1, Math.round(height)),
  };
}

export const selectedPicture = (editing: Editing) => ({
  /** Draws what is selected where it stands, without the rest of the page; null when nothing is. */
  drawSelected(scale: number): HTMLCanvasElement | null {
    const canvas = editing.canvas();
    const active = editing.active();
    if (!canvas || !active) return null;
    active.setCoords();
    const selected = new Set(editing.eachTarget());
    const objects = canvas.getObjects().filter((object) => selected.has(object));
    // Shadows, outlines and swung letters may stand out of the box.
    const margin = Math.ceil(reachOf(active) * scale);
    const drawing = drawAlone(objects, onWholePixels(active.getBoundingRect(), margin, scale), scale);
    return margin > 0 ? trimMargins(drawing, margin) : drawing;
  },
});

/** The smallest area of whole pixels around a box, and a margin of so many: its pixels are then those of the page. */
function onWholePixels({ left, top, width, height }: Area, margin: number, scale: number): Area {
  // What ends on a pixel's edge may lie a hair beyond it.
  const hair = 1e-3;
  const along = (from: number, length: number) => {
    const start = Math.floor(from * scale + hair);
    const pixels = Math.max(1, Math.ceil((from + length) * scale - hair) - start);
    // A drawing surface cuts fractions of a pixel off: half a pixel more keeps the last one.
    return [(start - margin) / scale, (pixels + 2 * margin + 0.5) / scale] as const;
  };
  const [x, across] = along(left, width);
  const [y, down] = along(top, height);
  return { left: x, top: y, width: across, height: down };
}
