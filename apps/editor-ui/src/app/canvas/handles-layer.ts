import { model } from "@wenucraft/canvas-engine";
import type { CanvasBridge } from "../state/canvas-bridge";
import type { PageCanvas } from "../state/editing/editing";

/** Draws what a person works with, on the whole board: a page's own canvas ends at its edge. */
export interface HandlesLayer {
  draw(): void;
}

/** Frame and handles of the selected element go onto `layer`, which lies over `board` and lets the pointer through. */
export function createHandlesLayer(layer: HTMLCanvasElement, board: HTMLElement, canvas: PageCanvas, bridge: CanvasBridge): HandlesLayer {
  const ctx = layer.getContext("2d")!;
  let origin = { x: 0, y: 0 };
  // The object model places handles from the corner of its canvas: here that corner stands somewhere on the board.
  const fromCorner = CanvasRenderingContext2D.prototype.setTransform as (this: CanvasRenderingContext2D, ...matrix: number[]) => void;
  ctx.setTransform = ((a: number, b: number, c: number, d: number, e: number, f: number) =>
    fromCorner.call(ctx, a, b, c, d, e + origin.x, f + origin.y)) as typeof ctx.setTransform;

  function draw(): void {
    const scale = canvas.getRetinaScaling();
    const { clientWidth, clientHeight } = board;
    const [width, height] = [Math.round(clientWidth * scale), Math.round(clientHeight * scale)];
    if (layer.width !== width || layer.height !== height) {
      Object.assign(layer, { width, height });
      Object.assign(layer.style, { width: `${clientWidth}px`, height: `${clientHeight}px` });
    }
    ctx.resetTransform();
    ctx.clearRect(0, 0, width, height);
    const active = canvas.getActiveObject();
    if (!active) return;
    const at = canvas.upperCanvasEl.getBoundingClientRect();
    const from = board.getBoundingClientRect();
    origin = { x: (at.left - from.left) * scale, y: (at.top - from.top) * scale };
    ctx.setTransform(scale, 0, 0, scale, 0, 0);
    active._renderControls(ctx);
    bridge.drawTransformHandles(ctx, pageArea(from.left - at.left, from.top - at.top, clientWidth, clientHeight));
  }

  /** Part of the board, from the canvas's corner, in page units. */
  function pageArea(x: number, y: number, width: number, height: number) {
    const toPage = model.util.invertTransform(canvas.viewportTransform);
    const [from, to] = [new model.Point(x, y).transform(toPage), new model.Point(x + width, y + height).transform(toPage)];
    return { left: from.x, top: from.y, right: to.x, bottom: to.y };
  }

  canvas.drawControls = draw;
  layer.addEventListener("contextrestored", draw);
  return { draw };
}
