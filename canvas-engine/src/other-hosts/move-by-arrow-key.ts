import type { Canvas, XY } from "../model";

const directions: Record<string, XY> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowRight: { x: 1, y: 0 },
  ArrowDown: { x: 0, y: 1 },
};

/** How long after the last press a move counts as finished. */
const REST_MS = 500;

let zoomFit = 1;
let finishing: ReturnType<typeof setTimeout> | undefined;

export const MoveByArrowKey = {
  /** The zoom at which the page fits its window: the closer a person looks, the smaller the steps. */
  setZoomFit(zoom: number): void {
    zoomFit = zoom;
  },

  execute(canvas: Canvas, event: KeyboardEvent): void {
    const direction = directions[event.key];
    if (!direction) return;
    event.preventDefault();
    const active = canvas.getActiveObject();
    if (!active) return;
    const step = stepAt(canvas.getZoom()) + (event.shiftKey ? 15 : 0);
    active.imagePatternBeforeUpdateMinions(active);
    active.set({ left: active.left + direction.x * step, top: active.top + direction.y * step });
    active.imagePatternUpdateMinions(active);
    active.setCoords();
    canvas.fire("zun_object_moving", {});
    canvas.renderAll();

    clearTimeout(finishing);
    finishing = setTimeout(() => canvas.fire("object:modified", { target: active }), REST_MS);
  },
};

function stepAt(zoom: number): number {
  if (zoom > 2 * zoomFit) return 1;
  return zoom > 1.5 * zoomFit ? 2 : 3;
}
