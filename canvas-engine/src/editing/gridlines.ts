import { Line, type Canvas } from "../model";
import { onPixel } from "./guide-lines";

const TAG = "grid_lines";

/** Lines at fixed places of the page, shown when a host asks for them. */
export function initGridlines(canvas: Canvas) {
  let grid = { is_show: false, v: [] as number[], h: [] as number[] };
  let color = "#f44afe";

  const redraw = () => {
    canvas.remove(...canvas.getObjects().filter(({ zunTagId }) => zunTagId === TAG));
    if (!grid.is_show) return;
    const { zun_canvas_width: width, zun_canvas_height: height } = canvas;
    canvas.add(
      ...grid.v.map((x) => makeLine([onPixel(x), 0, onPixel(x), height])).reverse(),
      ...grid.h.map((y) => makeLine([0, onPixel(y), width, onPixel(y)])).reverse(),
    );
  };

  const makeLine = (ends: [number, number, number, number]) => {
    const line = new Line(ends, {
      stroke: color,
      strokeWidth: 1 / canvas.getZoom(),
      strokeUniform: true,
      selectable: false,
      evented: false,
      excludeFromExport: true,
    });
    line.zunTagId = TAG;
    return line;
  };

  canvas.on("zun_grid_lines_updated", ({ is_show, v, h, color: newColor }) => {
    grid = { is_show, v, h };
    color = newColor ?? color;
    redraw();
  });
  canvas.on("zun_sorted", redraw);
}
