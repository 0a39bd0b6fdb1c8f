import { beforeEach, expect, it, vi } from "vitest";
import { openBoard } from "../canvas/test-board";
import { ActiveSelection, type ElementRecord } from "../model";

const text = (more: object): ElementRecord => ({ type: "textPath", id: "damaged", text: "Tea", fontFamily: "Arial", fontSize: 20, left: 10, top: 10, zunElementType: "text", ...more });
const shape = (more: object): ElementRecord => ({ type: "rect", id: "damaged", left: 10, top: 10, width: 50, height: 50, zunElementType: "shape", ...more });
const line = (path: unknown) => ({ path: { type: "path", path } });

beforeEach(() => void vi.spyOn(console, "warn").mockImplementation(() => {}));

it.each<[string, ElementRecord]>([
  ["a line with a lost coordinate", text(line([["M", null, 0], ["L", 50, 0]]))],
  ["a line without commands", text(line([]))],
  ["a line without a type", text({ path: { path: [["M", 0, 0], ["L", 50, 0]] } })],
  ["a line whose type is an unknown word", text({ path: { type: "lineage", path: [["M", 0, 0], ["L", 50, 0]] } })],
  ["letters spaced by a word", text({ charSpacing: "x", lineHeight: "y", type: "textbox" })],
  ["a dash pattern that is none", shape({ stroke: "#000", strokeWidth: 2, strokeDashArray: "dashed" })],
  ["a dash pattern that is a number", shape({ strokeDashArray: 3 })],
  ["a font that is none", { ...text({ fontFamily: { name: "Arial" } }), type: "textbox" }],
  ["sizes that are none", shape({ scaleX: "wide", rx: null, paintFirst: null })],
  ["a file type that is a number", { ...shape({ src: "data:,", zunMineType: 5 }), type: "image" }],
  ["a key that is an operation's name", shape({ toObject: "x", render: 5 })],
])("%s keeps its page from nothing", async (_, record) => {
  const canvas = await openBoard({ width: 200, height: 100, objects: [record, shape({ id: "sound", left: 100, fill: "#ff0000" })] });
  canvas.renderAll();
  expect([...canvas.getContext().getImageData(125, 35, 1, 1).data]).toEqual([255, 0, 0, 255]);
  canvas.setActiveObject(new ActiveSelection(canvas.getObjects(), { canvas }));
  canvas.renderAll();
  canvas.toSVG();
  const [kept] = canvas.toObject().objects as ElementRecord[];
  expect(kept).toMatchObject({ type: record.type, id: "damaged" });
});

it("a gradient around a circle smaller than a point is drawn", async () => {
  const fill = { type: "radial", coords: { x1: 25, y1: 25, r1: -3, x2: 25, y2: 25, r2: 25 }, colorStops: [{ offset: 0, color: "#ff0000" }, { offset: 1, color: "#ff0000" }] };
  const canvas = await openBoard({ width: 200, height: 100, objects: [shape({ fill })] });
  canvas.renderAll();
  expect([...canvas.getContext().getImageData(35, 35, 1, 1).data]).toEqual([255, 0, 0, 255]);
});
