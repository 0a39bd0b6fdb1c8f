import { userEvent } from "vitest/browser";
import { beforeEach, expect, it } from "vitest";
import { addText, drag, handle, openBoard } from "../canvas/test-board";
import { Path, Rect, TextPath, type Canvas, type FabricObject } from "../model";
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
