import { type Canvas, config } from "../model";

export interface PageSize {
  width: number;
  height: number;
  /** From design units to pixels of the page element. */
  zoom: number;
}

/** Up to this many pixels the canvas is the whole page. Beyond it each frame would take seconds, and the largest canvases stay blank. */
const WHOLE_PAGE = 4_000_000;
/** How far the board scrolls before more of the page has to be drawn. */
const MARGIN = 256;

/**
 * Gives the canvas the size of its page. Where that is too much, and the host has said in which element the page scrolls,
 * the canvas covers the part in sight; its container keeps the page's size. `settle` runs once that has the new one, and may scroll.
 */
export function layOut(canvas: Canvas, { width, height, zoom }: PageSize, board: HTMLElement | null, settle?: () => void): void {
  config.configure({ devicePixelRatio: window.devicePixelRatio });
  // An element that ends within a pixel shows its drawing blurred.
  const page = { width: wholePixels(width * zoom), height: wholePixels(height * zoom) };
  const container = canvas.wrapperEl;
  const isWhole = !board || page.width * page.height <= WHOLE_PAGE;
  place(container, page);
  settle?.();
  const part = isWhole ? { left: 0, top: 0, ...page } : partInSight(container, board, page, MARGIN);
  // The container is left alone: were it smaller for a moment, the board would lose its place.
  canvas.setDimensions({ width: part.width, height: part.height }, { backstoreOnly: true });
  canvas.lowerCanvasEl.style.position = isWhole ? "" : "absolute";
  place(canvas.lowerCanvasEl, part);
  place(canvas.upperCanvasEl, part);
  canvas.setViewportTransform([zoom, 0, 0, zoom, -part.left, -part.top]);
}

const place = ({ style }: HTMLElement, box: Partial<Record<"left" | "top" | "width" | "height", number>>) =>
  Object.assign(style, Object.fromEntries(Object.entries(box).map(([name, length]) => [name, `${length}px`])));

/** Whether the canvas has the pixels of the screen that it is on: the window may have come to another. */
export const isSharp = (): boolean => config.devicePixelRatio === window.devicePixelRatio;

/** Whether the board shows more of the page than the canvas covers. */
export function isOutOfSight(canvas: Canvas, board: HTMLElement): boolean {
  const { width, height } = canvas.wrapperEl.getBoundingClientRect();
  const { left, top, width: across, height: down } = partInSight(canvas.wrapperEl, board, { width, height }, 0);
  const [, , , , panX, panY] = canvas.viewportTransform;
  const beyond = [-panX - left, -panY - top, left + across + panX - canvas.width, top + down + panY - canvas.height];
  // The browser rounds where the page ends, by much less than a pixel.
  return Math.max(...beyond) > 0.1;
}

function partInSight(container: HTMLElement, board: HTMLElement, page: { width: number; height: number }, margin: number) {
  const at = container.getBoundingClientRect();
  const window = board.getBoundingClientRect();
  const along = (from: number, length: number, most: number) => {
    const start = wholePixels(Math.min(Math.max(0, Math.floor(from - margin)), most));
    return [start, wholePixels(Math.min(most, Math.ceil(from + length + margin)) - start)] as const;
  };
  const [left, width] = along(window.left - at.left, window.width, page.width);
  const [top, height] = along(window.top - at.top, window.height, page.height);
  return { left, top, width: Math.max(1, width), height: Math.max(1, height) };
}

/** The nearest length at which a pixel of the screen ends. Rounded up: a drawing surface that lacks a hair of its last pixel has one less. */
const wholePixels = (length: number) => Math.ceil((1000 * Math.round(length * config.devicePixelRatio)) / config.devicePixelRatio) / 1000;
