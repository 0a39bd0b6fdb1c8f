import { caretEnds, type model } from "@wenucraft/canvas-engine";
import type { PageCanvas } from "../state/editing/editing";
import { isBeingTyped } from "../state/editing/texts";

/** Between the caret and the board's edge, in pixels. */
const ROOM = 24;

/** Whoever types sees what they type: the board goes along with the caret, as far as it has to. Where the mouse puts it, the board stands still. */
export function keepCaretInSight(board: HTMLElement, canvas: PageCanvas): void {
  // A key moves the caret only after this has heard of it.
  const follow = (text: model.IText) => requestAnimationFrame(() => isBeingTyped(text) && showCaret(board, canvas, text));

  canvas.on("text:changed", ({ target }) => follow(target));
  canvas.on("text:editing:entered", ({ target, e: byMouse }) => {
    if (!byMouse) follow(target);
    target.hiddenTextarea!.addEventListener("keydown", ({ key }) => {
      if (/^(Arrow|Home|End|Page)/.test(key)) follow(target);
    }, true);
  });
}

function showCaret(board: HTMLElement, canvas: PageCanvas, text: model.IText): void {
  const sight = board.getBoundingClientRect();
  const page = canvas.upperCanvasEl.getBoundingClientRect();
  const ends = caretEnds(text);
  board.scrollLeft += beyond(ends.map(({ x }) => page.left + x - sight.left), board.clientWidth);
  board.scrollTop += beyond(ends.map(({ y }) => page.top + y - sight.top), board.clientHeight);
  // Input methods open their window at the hidden field.
  canvas.calcOffset();
  text.updateTextareaPosition();
}

/** How far a stretch, with room around it, lies outside of a window. */
function beyond(ends: number[], length: number): number {
  const before = Math.min(...ends) - ROOM;
  return Math.min(before, Math.max(0, Math.max(...ends) + ROOM - length));
}
