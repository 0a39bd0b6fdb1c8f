import { canvasOf } from "./surface";

/** Whether a gradient takes it. `CSS.supports` also knows words that mean nothing on a canvas, such as "inherit". */
export function isColour(value: unknown): value is string {
  context ??= canvasOf(1, 1)[1];
  try {
    context.createLinearGradient(0, 0, 1, 0).addColorStop(0, value as string);
    return true;
  } catch {
    return false;
  }
}

let context: CanvasRenderingContext2D | undefined;
