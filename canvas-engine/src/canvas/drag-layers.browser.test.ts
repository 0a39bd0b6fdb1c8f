import { expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { Canvas, ElementRecord, FabricObject, Textbox } from "../model";
import { addText, drag, openBoard } from "./test-board";

const shape = (index: number, more: object = {}): ElementRecord => ({
  type: "rect",
  left: 20 + ((index * 83) % 480),
  top: 20 + ((index * 47) % 280),
  width: 90,
  height: 70,
  angle: index * 11,
  strokeWidth: 0,
  fill: `hsla(${index * 40}, 70%, 50%, 0.8)`,
  evented: false,
  shadow: { color: "rgba(0,0,0,0.5)", blur: 8, offsetX: 4, offsetY: 4 },
  ...more,
});

/** The largest difference of a colour channel between the board and the page drawn afresh. */
function falseColour(canvas: Canvas): number {
  const pixels = (ctx: CanvasRenderingContext2D) => ctx.getImageData(0, 0, 600, 400).data;
  const shown = pixels(canvas.getContext());
  const fresh = pixels(canvas.toCanvasElement().getContext("2d")!);
  return fresh.reduce((largest, value, index) => Math.max(largest, Math.abs(value - shown[index])), 0);
}

function watchFrames(canvas: Canvas): number[] {
  const differences: number[] = [];
  let isComparing = false;
  canvas.on("after:render", () => {
    if (isComparing || !canvas._currentTransform?.actionPerformed) return;
    isComparing = true;
    differences.push(falseColour(canvas));
    isComparing = false;
  });
  return differences;
}

it("each frame of a drag shows the page as it is, blending and following objects included", async () => {
  const objects = Array.from({ length: 24 }, (_, index) => shape(index));
  objects[9] = shape(9, { globalCompositeOperation: "multiply" });
  objects[15] = shape(15, { width: 200, height: 150, left: 200, top: 100, angle: 0, evented: true, hasControls: false });
  const canvas = await openBoard({ objects });
  canvas.backgroundColor = "#ffeedd";
  const follower = canvas.item(4);
  canvas.on("object:moving", ({ target }) => follower.set({ left: target.left, top: target.top }));
  canvas.item(15).hasBorders = false;
  const drawn = countDrawings(canvas, canvas.item(20));
  const differences = watchFrames(canvas);

  await drag(canvas, { x: 300, y: 175 }, { x: 380, y: 260 });
  expect(differences.length).toBeGreaterThan(2);
  expect(Math.max(...differences)).toBeLessThanOrEqual(3);
  // For the first bitmaps, and for those without the follower.
  expect(drawn()).toBe(2);
});

it("a letter is drawn alone, also in a text that is opened right after another", async () => {
  const canvas = await openBoard({ objects: Array.from({ length: 12 }, (_, index) => shape(index)) });
  const texts = ["Tea", "Cake"].map((words, index) => addText(canvas, words, { left: 40, top: 100 * index, hasControls: false, hasBorders: false }));
  canvas.moveObjectTo(texts[1]!, 6);
  const open = (text: Textbox) => {
    canvas.setActiveObject(text);
    text.enterEditing();
  };
  open(texts[0]!);
  canvas.renderAll();
  open(texts[1]!);
  canvas.renderAll();
  const others = vi.spyOn(canvas.item(3), "render");
  await userEvent.keyboard("s");
  texts[1]!.globalCompositeOperation = "multiply";
  canvas.renderAll();
  expect(others).not.toHaveBeenCalled();
  expect(falseColour(canvas)).toBeLessThan(10);
});

/** How often the drag has drawn an object; drawing the page afresh for comparison doesn't count. */
function countDrawings(canvas: Canvas, object: FabricObject) {
  let count = 0;
  const render = object.render.bind(object);
  object.render = (ctx) => {
    if (canvas._currentTransform?.actionPerformed && !canvas["skipControlsDrawing"]) count += 1;
    render(ctx);
  };
  return () => count;
}
