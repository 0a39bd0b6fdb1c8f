import { userEvent } from "vitest/browser";
import { beforeEach, expect, it } from "vitest";
import { addText, drag, handle, openBoard } from "../canvas/test-board";
import { Line, Path, Rect, TextPath, type Canvas, type FabricObject } from "../model";
import { PATH_DISPLAY } from "./path-display";

let canvas: Canvas;
beforeEach(async () => {
  canvas = await openBoard();
});

const select = <O extends FabricObject>(object: O) => {
  canvas.add(object);
  canvas.setActiveObject(object);
  canvas.renderAll();
  return object;
};

const dragHandle = (object: FabricObject, name: string, x: number, y: number) => {
  const start = handle(object, name);
  return drag(canvas, start, { x: start.x + x, y: start.y + y });
};

it.each(["br", "mr"])("with Shift the handle %s scales about the centre, for that gesture", async (name) => {
  const object = select(new Rect({ left: 200, top: 150, width: 80, height: 80, strokeWidth: 0 }));
  await userEvent.keyboard("{Shift>}");
  await dragHandle(object, name, 40, 40);
  await userEvent.keyboard("{/Shift}");
  expect(object.getCenterPoint()).toMatchObject({ x: 240, y: 190 });
  expect(object.scaleX).toBeCloseTo(2, 1);
  expect(object).toMatchObject({ scaleY: name === "br" ? object.scaleX : 1, skewX: 0, skewY: 0 });

  const { left, top } = object;
  await dragHandle(object, name, 40, 40);
  expect([object.left, object.top]).toEqual([left, top]);
});

it.each([["ml", -1], ["mr", 1]])("with Shift, a text's side handle %s widens it to both sides", async (name, way) => {
  const text = addText(canvas, "one two three four", { left: 200, top: 150, width: 200 });
  canvas.setActiveObject(text);
  canvas.renderAll();
  await userEvent.keyboard("{Shift>}");
  await dragHandle(text, name, way * 60, 0);
  await userEvent.keyboard("{/Shift}");
  expect(text.width).toBeCloseTo(320, -1);
  expect(text.getPositionByOrigin("center", "top")).toMatchObject({ x: 300, y: 150 });
});

it("a small text that is selected is moved by its middle, though its handles cover it, and stretched from its edge", async () => {
  const text = addText(canvas, "HHHHHH", { left: 200, top: 150, width: 60, fontSize: 10 });
  canvas.setActiveObject(text);
  canvas.renderAll();
  const { x, y } = text.getCenterPoint();
  await drag(canvas, { x, y: y - 3 }, { x: x + 100, y: y + 47 });
  expect(text).toMatchObject({ left: 300, top: 200, scaleY: 1 });

  await dragHandle(text, "mt", 0, -20);
  expect(text.scaleY).toBeGreaterThan(2);
});

it.each([3, 0.5])("a thin line that is selected is moved by its middle, not made a block: %s", async (height) => {
  const line = select(new Rect({ left: 200, top: 150, width: 80, height, strokeWidth: 0 }));
  await drag(canvas, { x: 240, y: 151 }, { x: 340, y: 231 });
  expect([line.left, line.top, line.scaleY]).toEqual([300, 230, 1]);
});

it.each([
  ["down", { x: 240, y: 153 }, { x: 240, y: 190 }, [200, 150, 80, 40]],
  ["up", { x: 240, y: 148 }, { x: 240, y: 112 }, [200, 112, 80, 40]],
  ["down from above", { x: 240, y: 148 }, { x: 240, y: 190 }, [200, 150, 80, 40]],
])("a thin line that is pulled %s gets thicker there", async (_, from, to, box) => {
  const line = select(new Rect({ left: 200, top: 150, width: 80, height: 2, strokeWidth: 0 }));
  await drag(canvas, from, to);
  const { left, top, width, height } = line.getBoundingRect();
  expect([left, top, width, height].map(Math.round)).toEqual(box);
});

it.each([["tr", 80, 3, [2, 1]], ["bl", 3, 80, [1, 2]]])("a thin line that is pulled at its end, by %s, becomes longer, not thicker", async (name, width, height, scales) => {
  const line = select(new Rect({ left: 200, top: 150, width, height, strokeWidth: 0 }));
  await dragHandle(line, name, 80, 80);
  expect([line.scaleX, line.scaleY].map(Math.round)).toEqual(scales);
});

it.each([
  [0, 1, { x: 400, y: 150 }],
  [0, 0.5, { x: 250, y: 75 }],
  [90, 1, { x: 200, y: 300 }],
])("a line turned by %i° ends where its end is pulled, at zoom %f", async (angle, zoom, to) => {
  canvas = await openBoard({ zoom });
  const line = select(new Line([0, 0, 100, 0], { left: 200, top: 150, angle, stroke: "black", strokeWidth: 4 }));
  await drag(canvas, handle(line, "mr"), to);
  const { left, top, width, height } = line.getBoundingRect();
  const end = angle ? top + height : left + width;
  expect(Math.abs(end * zoom - (angle ? to.y : to.x))).toBeLessThan(1);
});

it("a line that was made as short as a dot is pulled long again by its end", async () => {
  const line = select(new Line([0, 0, 2, 0], { left: 198, top: 148, stroke: "black", strokeWidth: 4 }));
  await drag(canvas, handle(line, "mr"), { x: 300, y: 150 });
  expect(line.getBoundingRect().width).toBeGreaterThan(95);
});

it.each([
  ["mr", { x: 599, y: 240 }, [200, 200, 400, 80]],
  ["br", { x: 399, y: 399 }, [200, 200, 200, 200]],
  // That gap is seen.
  ["mr", { x: 597, y: 240 }, [200, 200, 397, 80]],
])("what the handle %s pulls to the page's last pixel, %o, ends with the page", async (name, to, box) => {
  const object = select(new Rect({ left: 200, top: 200, width: 80, height: 80, strokeWidth: 0 }));
  await drag(canvas, handle(object, name), to);
  const { left, top, width, height } = object.getBoundingRect();
  expect([left, top, width, height].map((length) => Number(length.toFixed(6)))).toEqual(box);
});

it("a side that is pulled elsewhere stays where it was let go, though the other one is a hair from the page's edge", async () => {
  const object = select(new Rect({ left: 0.5, top: 200, width: 80, height: 80, strokeWidth: 0 }));
  await drag(canvas, handle(object, "mr"), { x: 200, y: 240 });
  expect(object.getBoundingRect()).toMatchObject({ left: 0.5, width: 199.5 });
});

it("what is dragged to less than a pixel from the page's edge ends with the page", async () => {
  const object = select(new Rect({ left: 200.4, top: 150, width: 80, height: 80, strokeWidth: 0, hasControls: false }));
  await drag(canvas, { x: 240, y: 190 }, { x: 40, y: 220 });
  expect(object).toMatchObject({ left: 0, top: 180 });
});

it("what is dragged straight along the page's edge keeps its distance from it", async () => {
  const object = select(new Rect({ left: 1, top: 150, width: 80, height: 80, strokeWidth: 0, hasControls: false }));
  await drag(canvas, { x: 40, y: 190 }, { x: 40, y: 220 });
  expect(object).toMatchObject({ left: 1, top: 180 });
});

it("the line that a text runs along shows while the text is dragged", async () => {
  const path = new Path("M 0 0 L 300 0", { fill: "", stroke: "" });
  const text = select(new TextPath("HHHHHHHH", { left: 100, top: 100, fontSize: 40, path, hasControls: false } as object));
  const shown: unknown[] = [];
  canvas.on("object:moving", () => shown.push(canvas.getItem(PATH_DISPLAY)?.getCenterPoint()));
  const { x, y } = text.getCenterPoint();
  await drag(canvas, { x: x - 80, y }, { x: x - 40, y: y + 60 });
  expect(shown.length).toBeGreaterThan(2);
  expect(shown.at(-1)).toEqual(text.getCenterPoint());
  expect(canvas.getObjects()).toEqual([text]);
});
