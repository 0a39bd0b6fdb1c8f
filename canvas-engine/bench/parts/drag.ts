import type { model } from "../../src";
import type * as bare from "../../src/model/bare-library";

export type AnyCanvas = model.Canvas | bare.Canvas;

/** Presses on an object in the middle of the stack; each call drags it a step further and draws the frame. */
export function startDrag(canvas: AnyCanvas): () => void {
  const target = canvas.item(150);
  canvas.bringObjectToFront(target as never);
  const { left, top } = canvas.upperCanvasEl.getBoundingClientRect();
  const start = target.getCenterPoint().transform(canvas.viewportTransform);
  const mouse = (type: string, way: number) => new MouseEvent(type, { bubbles: true, clientX: left + start.x + way, clientY: top + start.y + way });
  canvas.upperCanvasEl.dispatchEvent(mouse("mousedown", 0));
  (canvas as model.Canvas).moveObjectTo(target as never, 150);
  let step = 0;
  return () => {
    step += 1;
    // Handed over: an event on the page would also drag on the canvas that this one is compared with.
    canvas._onMouseMove(mouse("mousemove", 5 + (step % 40)));
    if (!canvas._currentTransform?.actionPerformed) throw new Error("Nothing is being dragged.");
    frame(canvas);
  };
}

export function frame(canvas: AnyCanvas): void {
  canvas.renderAll();
  // Drawing commands are only queued until somebody looks at the pixels.
  canvas.getContext().getImageData(0, 0, 1, 1);
}
