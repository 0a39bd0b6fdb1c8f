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
  const { caret, wordStart } = caretEnds(text);
  const [left, top] = [page.left - sight.left, page.top - sight.top];
  board.scrollLeft += toShow(wordStart.map(({ x }) => left + x), caret.map(({ x }) => left + x), board.clientWidth);
  board.scrollTop += toShow(wordStart.map(({ y }) => top + y), caret.map(({ y }) => top + y), board.clientHeight);
  // Input methods open their window at the hidden field.
  canvas.calcOffset();
  text.updateTextareaPosition();
}

/** The shortest way to the word that is being typed, or to what there is room for before the caret. */
function toShow(wordStart: number[], caret: number[], length: number): number {
  const toWord = beyond([...wordStart, ...caret], length);
  return toWord + beyond(caret.map((end) => end - toWord), length);
}

/** The shortest way that brings a stretch, with room around it, into a window. One that is longer, such as a huge letter, fills it. */
function beyond(ends: number[], length: number): number {
  const [toStart, toEnd] = [Math.min(...ends) - ROOM, Math.max(...ends) + ROOM - length];
  return Math.max(Math.min(toStart, toEnd), Math.min(0, Math.max(toStart, toEnd)));
}
