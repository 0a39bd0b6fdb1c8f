import type { CropRect } from "../../../../state/canvas-bridge";

export interface Size {
  width: number;
  height: number;
}

/** Width ÷ height; none where the frame is free, the picture's own for "Original". */
export const RATIOS: readonly { label: string; ratio?: number | "original" }[] = [
  { label: "Free" },
  { label: "Original", ratio: "original" },
  { label: "1 : 1", ratio: 1 },
  { label: "4 : 5", ratio: 4 / 5 },
  { label: "5 : 7", ratio: 5 / 7 },
  { label: "2 : 3", ratio: 2 / 3 },
  { label: "3 : 2", ratio: 3 / 2 },
  { label: "16 : 9", ratio: 16 / 9 },
];

export const HANDLES = ["n", "s", "e", "w", "ne", "nw", "se", "sw"] as const;
export type Handle = (typeof HANDLES)[number];

/** The smallest frame that a hand can make: it can still be taken hold of. */
const LEAST = 8;

const clampTo = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value));

/** Keeps a frame inside the picture, at least one pixel wide and high. */
export function clamp({ x, y, width, height }: CropRect, full: Size): CropRect {
  const w = clampTo(width, 1, full.width);
  const h = clampTo(height, 1, full.height);
  return { x: clampTo(x, 0, full.width - w), y: clampTo(y, 0, full.height - h), width: w, height: h };
}

/** The largest frame of a shape inside another one, on the same centre. */
export function shaped(frame: CropRect, ratio: number, full: Size): CropRect {
  const width = Math.min(frame.width, frame.height * ratio);
  const height = width / ratio;
  return clamp({ x: frame.x + (frame.width - width) / 2, y: frame.y + (frame.height - height) / 2, width, height }, full);
}

/** A number typed for one side or place; the other side keeps the shape. */
export function typed(frame: CropRect, member: keyof CropRect, text: string, ratio: number | undefined, full: Size): CropRect {
  const value = Number(text);
  if (!Number.isFinite(value)) return frame;
  const next = { ...frame, [member]: value };
  if (ratio && member === "width") next.height = value / ratio;
  if (ratio && member === "height") next.width = value * ratio;
  return clamp(next, full);
}

export const moved = (frame: CropRect, dx: number, dy: number, full: Size): CropRect => clamp({ ...frame, x: frame.x + dx, y: frame.y + dy }, full);

/** The frame after one of its handles was pulled; the opposite edges stay. */
export function resized(frame: CropRect, handle: Handle, dx: number, dy: number, ratio: number | undefined, full: Size): CropRect {
  const pulls = (edge: string) => handle.includes(edge);
  const right = frame.x + frame.width;
  const bottom = frame.y + frame.height;
  let { x, y, width, height } = frame;
  if (pulls("e")) width += dx;
  if (pulls("w")) width -= dx;
  if (pulls("s")) height += dy;
  if (pulls("n")) height -= dy;
  if (ratio && (handle === "n" || handle === "s")) width = height * ratio;
  else if (ratio) height = width / ratio;
  if (pulls("w")) x = right - width;
  if (pulls("n")) y = bottom - height;

  if (x < 0) [width, x] = [width + x, 0];
  if (y < 0) [height, y] = [height + y, 0];
  const w = Math.max(LEAST, Math.min(full.width - x, width));
  const h = Math.max(LEAST, Math.min(full.height - y, height));
  if (pulls("w") && w > width) x = Math.max(0, right - w);
  if (pulls("n") && h > height) y = Math.max(0, bottom - h);
  return { x, y, width: w, height: h };
}
