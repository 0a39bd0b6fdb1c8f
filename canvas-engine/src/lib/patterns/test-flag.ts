import { surfaceWith } from "../testing";

/** A picture for this folder's tests: red on the left, blue on the right, its top quarter see-through. */
export function flag(width: number, height: number): HTMLCanvasElement {
  const surface = surfaceWith(width, height, "#ff0000", 0, height / 4, width / 2, height);
  const ctx = surface.getContext("2d")!;
  ctx.fillStyle = "#0000ff";
  ctx.fillRect(width / 2, height / 4, width / 2, height);
  return surface;
}
