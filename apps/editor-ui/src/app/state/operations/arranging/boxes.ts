/** A bounding box on the page. */
export interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

export type Edge = "left" | "center" | "right" | "top" | "middle" | "bottom";
export type Axis = "horizontal" | "vertical";

/** How far a box has to move. */
export interface Move {
  x: number;
  y: number;
}

const STAY: Move = { x: 0, y: 0 };

/** By how many page units a picture with its frame's shape may miss it, since the sides of both are rounded. */
const ROUNDED = 1.5;

/** The scale at which a picture lies within a frame. One of the same shape fills it, or light lines would be left. */
export function scaleToFit(box: Pick<Box, "width" | "height">, frame: Pick<Box, "width" | "height">): number {
  const scales = [frame.width / box.width, frame.height / box.height];
  const [within, filling] = [Math.min(...scales), Math.max(...scales)];
  return (filling - within) * Math.max(box.width, box.height) < ROUNDED ? filling : within;
}

export function alignBoxes(boxes: Box[], edge: Edge): Move[] {
  const left = Math.min(...boxes.map((box) => box.left));
  const top = Math.min(...boxes.map((box) => box.top));
  const right = Math.max(...boxes.map((box) => box.left + box.width));
  const bottom = Math.max(...boxes.map((box) => box.top + box.height));
  const moves: Record<Edge, (box: Box) => Move> = {
    left: (box) => ({ x: left - box.left, y: 0 }),
    center: (box) => ({ x: (left + right - box.width) / 2 - box.left, y: 0 }),
    right: (box) => ({ x: right - box.width - box.left, y: 0 }),
    top: (box) => ({ x: 0, y: top - box.top }),
    middle: (box) => ({ x: 0, y: (top + bottom - box.height) / 2 - box.top }),
    bottom: (box) => ({ x: 0, y: bottom - box.height - box.top }),
  };
  return boxes.map(moves[edge]);
}

export function spaceEvenly(boxes: Box[], axis: Axis): Move[] {
  return place(boxes, axis, ({ start }) => start, (spans) => {
    const last = spans.at(-1)!;
    const taken = spans.reduce((sum, { size }) => sum + size, 0);
    const gap = (last.start + last.size - spans[0].start - taken) / (spans.length - 1);
    let next = spans[0].start;
    return spans.map(({ size }) => {
      const start = next;
      next += size + gap;
      return start;
    });
  });
}

export function spaceCentres(boxes: Box[], axis: Axis): Move[] {
  const centre = ({ start, size }: Span) => start + size / 2;
  return place(boxes, axis, centre, (spans) => {
    const first = centre(spans[0]);
    const step = (centre(spans.at(-1)!) - first) / (spans.length - 1);
    return spans.map(({ size }, index) => first + step * index - size / 2);
  });
}

interface Span {
  start: number;
  size: number;
}

/** Sorts the boxes along the axis and moves each to the start that `starts` finds for it. */
function place(boxes: Box[], axis: Axis, sortedBy: (span: Span) => number, starts: (sorted: Span[]) => number[]): Move[] {
  if (boxes.length < 3) return boxes.map(() => STAY);
  const spans = boxes.map((box): Span => (axis === "horizontal" ? { start: box.left, size: box.width } : { start: box.top, size: box.height }));
  const sorted = spans.toSorted((a, b) => sortedBy(a) - sortedBy(b));
  const found = starts(sorted);
  return spans.map((span) => {
    const distance = found[sorted.indexOf(span)] - span.start;
    return axis === "horizontal" ? { x: distance, y: 0 } : { x: 0, y: distance };
  });
}
