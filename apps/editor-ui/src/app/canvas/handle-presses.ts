import type { CanvasBridge } from "../state/canvas-bridge";
import type { PageCanvas } from "../state/editing/editing";
import { chooseUnderHandle } from "../state/page/click";

/**
 * Dots that shape the selected element stand beside it, or beyond the page. A press on one must not reach the canvas:
 * it would let go of the element, or choose what lies beneath.
 */
export function listenForHandles(board: HTMLElement, canvas: PageCanvas, bridge: CanvasBridge): void {
  const pointOf = (event: MouseEvent) => canvas.getScenePoint(event);
  const keep = (event: MouseEvent) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };

  board.addEventListener("mousedown", (event) => {
    if (event.button !== 0 || !bridge.takeHandle(pointOf(event))) return;
    keep(event);
    const pull = (moved: MouseEvent) => {
      keep(moved);
      bridge.pullHandle(pointOf(moved));
    };
    const release = (last: MouseEvent) => {
      keep(last);
      removeEventListener("mousemove", pull, true);
      removeEventListener("mouseup", release, true);
      if (bridge.letGoOfHandle()) chooseUnderHandle(canvas, last);
    };
    addEventListener("mousemove", pull, true);
    addEventListener("mouseup", release, true);
  }, true);

  board.addEventListener("mousemove", (event) => {
    if (event.buttons !== 0) return;
    const hint = bridge.handleHint(pointOf(event));
    if (board.title !== (hint ?? "")) board.title = hint ?? "";
    if (!hint) return;
    keep(event);
    board.style.cursor = canvas.upperCanvasEl.style.cursor = "grab";
  }, true);
}
