import { expect, it, vi } from "vitest";
import { ActiveSelection } from "../model";
import { drag } from "../canvas/test-board";
import { Canvas } from "./canvas";

const box = (left: number, top: number, fill: string) => ({ type: "rect", left, top, width: 60, height: 60, strokeWidth: 0, fill, hasControls: false });

it("what leaves the page on one side shows on the other, also while it is dragged and after it is removed", async () => {
  document.body.innerHTML = '<canvas id="board"></canvas>';
  const engine = new Canvas();
  engine.setConfig({ enableContextMenu: false });
  const objects = [box(-30, 50, "#ff0000"), box(100, 100, "#0000ff")];
  const canvas = await engine.draw("board", { width: 300, height: 300, zoom: 0.5, type: "seamless_pattern", objects });
  const copies = () => canvas.seamlessPatternObjects!;
  const shown = (x: number, y: number) => {
    canvas.renderAll();
    return [...canvas.getContext().getImageData(x / 2, y / 2, 1, 1).data.slice(0, 3)];
  };
  await vi.waitFor(() => expect(copies()).toHaveLength(16));
  expect(shown(290, 80)).toEqual([255, 0, 0]);

  await drag(canvas, { x: 5, y: 40 }, { x: 5, y: 100 });
  expect(shown(290, 80)).toEqual([0, 0, 0]);
  expect(shown(290, 200)).toEqual([255, 0, 0]);

  canvas.setActiveObject(new ActiveSelection(canvas.getObjects(), { canvas }));
  await vi.waitFor(() => expect(copies()).toHaveLength(8));
  expect(shown(290, 200)).toEqual([255, 0, 0]);
  canvas.discardActiveObject();
  await vi.waitFor(() => expect(copies()).toHaveLength(16));

  canvas.remove(canvas.item(0));
  expect(copies()).toHaveLength(8);
  expect(shown(290, 200)).toEqual([0, 0, 0]);
  expect(canvas.toObject().objects).toHaveLength(1);
});
