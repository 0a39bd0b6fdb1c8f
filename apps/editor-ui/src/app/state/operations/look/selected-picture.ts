import { type Area, drawAlone, isText, model, reachOf } from "@wenucraft/canvas-engine";
import type { Editing, PageCanvas, PageObject } from "../../editing/editing";
import { labelFor } from "../../editing/label";
import { closeEdges, trimMargins } from "./trim-margins";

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
    const drawing = drawAlone(objects, onWholePixels(active, margin, scale), scale);
    const rim = margin + Math.ceil(spareRoomOf(active) * scale);
    const trimmed = rim > 0 ? trimMargins(drawing, rim) : drawing;
    // Letters have no straight edges to close, and would lose the tips of round ones.
    return isText(active) ? trimmed : closeEdges(trimmed);
  },
});

/** How much of a box may be empty along its edges: it has room for an outline that isn't drawn, that is thinner on a photo of an older design, and that a line's ends lack. */
function spareRoomOf(object: PageObject): number {
  if (object instanceof model.Group) return Math.max(0, ...object.getObjects().map(spareRoomOf));
  const isFilled = !object.strokeUniform || (object.stroke && object.type !== "line");
  return isText(object) || isFilled ? 0 : object.strokeWidth / 2;
}

/**
 * The smallest area of whole pixels around an element, and a margin of so many: its pixels are then those of the page.
 * An upright element begins the area itself, so that thin lines are sharp wherever it was dragged.
 */
function onWholePixels(active: PageObject, margin: number, scale: number): Area {
  const beginsItself = active.angle % 90 === 0 && !(active instanceof model.ActiveSelection);
  const along = (from: number, length: number) => {
    // What begins on a pixel's edge may lie a hair before it.
    const start = beginsItself ? from * scale : Math.floor(from * scale + 1e-3);
    const pixels = Math.max(1, Math.round((from + length) * scale - start));
    // A drawing surface cuts fractions of a pixel off: half a pixel more keeps the last one.
    return [(start - margin) / scale, (pixels + 2 * margin + 0.5) / scale] as const;
  };
  const { left, top, width, height } = active.getBoundingRect();
  const [x, across] = along(left, width);
  const [y, down] = along(top, height);
  return { left: x, top: y, width: across, height: down };
}
