import { Point, type Canvas, type FabricObject, type XY } from "../model";

export interface GuideLine {
  from: XY;
  to: XY;
}

/** Both snap in steps of whole design units, and within this many of them. */
const SNAP_MARGIN = 4;

/** Half a unit puts a thin line onto the pixels of its coordinate. */
export const onPixel = (coordinate: number) => coordinate + 0.5;

export const isNear = (a: number, b: number) => Math.abs(Math.round(a) - Math.round(b)) <= SNAP_MARGIN;

/** Whether what covers the page along an axis no longer would from another centre: a light line would show along the page's edge. */
export function uncoversPage(canvas: Canvas, axis: "x" | "y", size: number, from: number, to: number): boolean {
  const length = axis === "x" ? canvas.zun_canvas_width : canvas.zun_canvas_height;
  const covers = (center: number) => Math.abs(center - length / 2) <= (size - length) / 2 + 0.01;
  return covers(from) && !covers(to);
}

/** Draws lines, given in design units, over the page: above its objects and in no picture of it. */
export function drawGuideLines(canvas: Canvas, lines: GuideLine[], color: string) {
  const ctx = canvas.contextTop as CanvasRenderingContext2D | undefined;
  if (!ctx || lines.length === 0) return;
  const [zoom, , , , panX, panY] = canvas.viewportTransform;
  ctx.save();
  ctx.translate(panX, panY);
  ctx.strokeStyle = color;
  ctx.lineWidth = 1;
  ctx.beginPath();
  for (const { from, to } of lines) {
    ctx.moveTo(from.x * zoom, from.y * zoom);
    ctx.lineTo(to.x * zoom, to.y * zoom);
  }
  ctx.stroke();
  ctx.restore();
  // The next draw of the canvas takes them away.
  canvas.contextTopDirty = true;
}

/** Moves the object that is being dragged, and with it what follows it, by as much as one of its points has to move. */
export function snapTo(canvas: Canvas, object: FabricObject, from: XY, to: XY) {
  if (from.x === to.x && from.y === to.y) return;
  object.setXY(object.getCenterPoint().add(new Point(to)).subtract(new Point(from)), "center", "center");
  canvas.fire("zun_object_moving", {});
}
