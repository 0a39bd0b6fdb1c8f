import { beforeEach, expect, it, vi } from "vitest";
import type { Canvas as Board, Pattern } from "../model";
import { Canvas } from "./canvas";

const photo = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><rect width="40" height="20" fill="red"/></svg>')}`;

let engine: Canvas;
const draw = (width: number, height: number, more: object = {}): Promise<Board> => {
  document.body.innerHTML = '<canvas id="board"></canvas>';
  engine = new Canvas();
  return engine.draw("board", { width, height, zoom: 0.5, objects: [], background: "#ffffff", ...more });
};

beforeEach(() => void vi.spyOn(console, "warn").mockImplementation(() => {}));

it("a background picture stands in the middle over the colour, and stays when another doesn't load", async () => {
  const canvas = await draw(400, 200);
  const events: unknown[] = [];
  canvas.on("zun:canvas_loading", ({ loading }) => events.push(loading));
  canvas.on("zun:data_changed", () => events.push("changed"));
  engine.setBackground({ src: photo, scaleX: 2, scaleY: 2 });
  await vi.waitFor(() => expect(events).toEqual([true, "changed", false]));
  expect(canvas.backgroundImage).toMatchObject({ left: 160, top: 80, width: 40, scaleX: 2, zunElementType: "image" });

  engine.setBackground({ color: "#00ff00" });
  engine.setBackground({ src: "/gone.png", width: 10, height: 10 });
  await vi.waitFor(() => expect(events.filter((event) => event === false)).toHaveLength(3));
  expect(canvas.backgroundImage).toBeTruthy();
  expect(canvas.backgroundColor).toBe("#00ff00");
  engine.setBackground({ isTransparent: true });
  expect(canvas.backgroundColor).toBe("");
});

it.each([
  [200, 300, [0.4, 0, 0, 0.4, 0, 0]],
  [250, 250, null],
])("a watermark on a page of %i × %i repeats at %j, until it is deleted", async (width, height, transform) => {
  const canvas = await draw(width, height, { is_watermarks: true });
  expect((canvas.overlayColor as Pattern).patternTransform ?? null).toEqual(transform);
  await engine.deleteWatermark();
  expect(canvas.overlayColor).toBe("");
});

it("an item of a library lands where it was dropped", async () => {
  const canvas = await draw(400, 200);
  const { left, top } = canvas.getElement().getBoundingClientRect();
  engine.addNewElement({ type: "textbox", text: "Hi", offsetX: 5, offsetY: 5 }, new MouseEvent("drop", { clientX: left + 55, clientY: top + 45 }));
  await vi.waitFor(() => expect(canvas.getObjects()).toHaveLength(1));
  expect(canvas.item(0)).toMatchObject({ left: 100, top: 80 });
  engine.addNewElement({ type: "image", src: photo, zunMineType: "image/svg+xml" });
  await vi.waitFor(() => expect(canvas.getObjects()).toHaveLength(2));
  expect(canvas.item(1).getCenterPoint()).toMatchObject({ x: 200, y: 100 });
});
