import { signal } from "@angular/core";
import { seenBox, uncoversPage } from "@wenucraft/canvas-engine";
import type { Editing, PageCanvas, PageObject } from "../../editing/editing";

interface GuideSettings {
  /** Positions in page units, from the left edge and from the top. */
  v: number[];
  h: number[];
  show: boolean;
  snap: boolean;
}

const COLOUR = "#00b3ff";
/** Screen pixels within which a moving element jumps onto a guide. */
const REACH = 6;

/** The designer's guide lines: the document keeps where they are, the editor whether they show and catch. */
export const guideLines = (editing: Editing) => {
  const guides = signal<GuideSettings>({ v: [], h: [], show: true, snap: true });

  editing.on("after:render", ({ ctx }, canvas) => {
    const { v, h, show } = guides();
    // Exports and thumbnails draw on surfaces of their own.
    if (show && v.length + h.length > 0 && ctx === canvas.contextContainer) drawGuides(ctx, canvas, v, h);
  });

  editing.on("object:moving", ({ target }, canvas) => {
    const { v, h, snap } = guides();
    if (snap && v.length + h.length > 0) snapTo(canvas, target, v, h, REACH / canvas.getZoom());
  });

  return {
    guides: guides.asReadonly(),

    setGuides(patch: Partial<GuideSettings>): void {
      guides.update((current) => ({ ...current, ...patch }));
      editing.canvas()?.requestRenderAll();
    },
  };
};

/** Each fills one row of screen pixels, at every zoom: between two, a line would be pale and twice as wide. */
function drawGuides(ctx: CanvasRenderingContext2D, canvas: PageCanvas, v: number[], h: number[]): void {
  const [zoom, , , , panX, panY] = canvas.viewportTransform;
  const x = (position: number) => Math.round(position * zoom + panX) + 0.5;
  const y = (position: number) => Math.round(position * zoom + panY) + 0.5;
  ctx.save();
  ctx.lineWidth = 1;
  ctx.strokeStyle = COLOUR;
  ctx.setLineDash([6, 4]);
  ctx.beginPath();
  for (const position of v) {
    ctx.moveTo(x(position), panY);
    ctx.lineTo(x(position), canvas.zun_canvas_height * zoom + panY);
  }
  for (const position of h) {
    ctx.moveTo(panX, y(position));
    ctx.lineTo(canvas.zun_canvas_width * zoom + panX, y(position));
  }
  ctx.stroke();
  ctx.restore();
}

function snapTo(canvas: PageCanvas, object: PageObject, v: number[], h: number[], reach: number): void {
  const { left, top, width, height } = seenBox(object);
  const along = (axis: "x" | "y", start: number, size: number, guides: number[]) => {
    const middle = start + size / 2;
    const way = nearest([start, middle, start + size], guides, reach);
    return uncoversPage(canvas, axis, size, middle, middle + way) ? 0 : way;
  };
  const x = along("x", left, width, v);
  const y = along("y", top, height, h);
  if (!x && !y) return;
  object.set({ left: object.left + x, top: object.top + y });
  object.setCoords();
}

/** The shortest way from a point to a guide within reach, else 0; the first wins among equals. */
export function nearest(points: number[], guides: number[], reach: number): number {
  let best = Infinity;
  for (const point of points) {
    for (const guide of guides) {
      const distance = guide - point;
      if (Math.abs(distance) <= reach && Math.abs(distance) < Math.abs(best)) best = distance;
    }
  }
  return Number.isFinite(best) ? best : 0;
}
