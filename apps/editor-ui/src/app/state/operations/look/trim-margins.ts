import { canvasOf, paintedIn } from "@wenucraft/canvas-engine";

/** Cuts a drawing's margins, so many pixels on each side, back to what is painted in them. */
export function trimMargins(drawing: HTMLCanvasElement, margin: number): HTMLCanvasElement {
  const { width, height } = drawing;
  const ctx = drawing.getContext("2d")!;
  const painted = (x: number, y: number, across: number, down: number) => paintedIn(ctx.getImageData(x, y, across, down));
  const left = Math.min(margin, painted(0, 0, margin, height).left);
  const top = Math.min(margin, painted(0, 0, width, margin).top);
  const right = width - margin + Math.max(0, painted(width - margin, 0, margin, height).right);
  const bottom = height - margin + Math.max(0, painted(0, height - margin, width, margin).bottom);
  return cut(drawing, left, top, right, bottom);
}

/** Where a straight edge ends between two pixels, a light line would show: its last pixels are filled up, or left out if less than half of them is covered. */
export function closeEdges(drawing: HTMLCanvasElement): HTMLCanvasElement {
  const { width, height } = drawing;
  const ctx = drawing.getContext("2d")!;
  /** Answers how many pixels to leave out. `lineAt` tells where the pixels lie that are so far from the edge. */
  const close = (lineAt: (depth: number) => [x: number, y: number, across: number, down: number]): number => {
    const [x, y, ...size] = lineAt(0);
    const last = ctx.getImageData(x, y, ...size);
    const [covered, whole, further] = [last, ...[1, 2].map((depth) => ctx.getImageData(...lineAt(depth)))].map(strongest) as [number, number, number];
    // What fades, such as a shadow, has no such edge.
    if (covered >= whole || whole < 0.9 * further) return 0;
    if (covered < whole / 2) return 1;
    for (let at = 3; at < last.data.length; at += 4) last.data[at]! *= whole / covered;
    ctx.putImageData(last, x, y);
    return 0;
  };
  const left = close((depth) => [depth, 0, 1, height]);
  const top = close((depth) => [0, depth, width, 1]);
  const right = width - close((depth) => [width - 1 - depth, 0, 1, height]);
  const bottom = height - close((depth) => [0, height - 1 - depth, width, 1]);
  return cut(drawing, left, top, right, bottom);
}

/** The highest opacity, of 255. */
const strongest = ({ data }: ImageData) => data.reduce((most, value, at) => (at % 4 === 3 ? Math.max(most, value) : most), 0);

function cut(drawing: HTMLCanvasElement, left: number, top: number, right: number, bottom: number): HTMLCanvasElement {
  const [part, onto] = canvasOf(right - left, bottom - top);
  onto.drawImage(drawing, -left, -top);
  return part;
}
