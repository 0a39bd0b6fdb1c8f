import { canvasOf } from "@wenucraft/canvas-engine";

/** Of 255: fainter than anybody sees. */
const UNSEEN = 4;

/** Cuts a drawing's margins, so many pixels on each side, back to what is painted in them. */
export function trimMargins(drawing: HTMLCanvasElement, margin: number): HTMLCanvasElement {
  const { width, height } = drawing;
  const ctx = drawing.getContext("2d")!;
  const painted = (x: number, y: number, across: number, down: number) => paintedIn(ctx.getImageData(x, y, across, down));
  const left = Math.min(margin, painted(0, 0, margin, height).left);
  const top = Math.min(margin, painted(0, 0, width, margin).top);
  const right = width - margin + Math.max(0, painted(width - margin, 0, margin, height).right);
  const bottom = height - margin + Math.max(0, painted(0, height - margin, width, margin).bottom);
  const [trimmed, onto] = canvasOf(right - left, bottom - top);
  onto.drawImage(drawing, -left, -top);
  return trimmed;
}

/** The box of all painted pixels; turned inside out when there are none. */
function paintedIn({ data, width, height }: ImageData) {
  const box = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity };
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (data[4 * (y * width + x) + 3]! <= UNSEEN) continue;
      box.left = Math.min(box.left, x);
      box.top = Math.min(box.top, y);
      box.right = Math.max(box.right, x + 1);
      box.bottom = Math.max(box.bottom, y + 1);
    }
  }
  return box;
}
