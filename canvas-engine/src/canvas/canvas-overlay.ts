/*
 * Sets or removes a crossed-line watermark as the canvas's overlay colour and renders at once.
 * Either flag is enough to show it.
 */
import { Pattern, type StaticCanvas } from "../model";
import { canvasOf } from "../util/surface";

const SMALL_PAGE = 250;
const TILE = 200;

/** Covers a page with a repeated watermark, where a host asks for it. */
export const CanvasOverlay = {
  async setOverlayImage(isWatermarks: boolean, useBackgroundWatermark: boolean, canvas: StaticCanvas): Promise<true> {
    canvas.overlayColor = isWatermarks || useBackgroundWatermark ? watermark(canvas) : "";
    canvas.renderAll();
    return true;
  },
};

function watermark(canvas: StaticCanvas): Pattern {
  const pattern = new Pattern({ source: drawTile(), repeat: "repeat" });
  const zoom = canvas.getZoom();
  // The canvas size includes the zoom, so it is divided out first: 400 pixels at zoom 2 are a page
  // of 200, under the limit of 250, and the tiles shrink from 200 to 80.
  if (Math.min(canvas.getWidth(), canvas.getHeight()) / zoom < SMALL_PAGE) pattern.patternTransform = [0.4, 0, 0, 0.4, 0, 0];
  return pattern;
}

function drawTile(): HTMLCanvasElement {
  const [tile, ctx] = canvasOf(TILE, TILE);
  ctx.strokeStyle = "rgba(128, 128, 128, 0.35)";
  ctx.lineWidth = 2;
  // Both diagonals run from corner to corner, so the lines of neighbouring tiles meet and form an
  // unbroken lattice.
  for (const [x1, y1, x2, y2] of [
    [0, 0, TILE, TILE],
    [TILE, 0, 0, TILE],
  ]) {
    ctx.beginPath();
    ctx.moveTo(x1, y1);
    ctx.lineTo(x2, y2);
    ctx.stroke();
  }
  return tile;
}
