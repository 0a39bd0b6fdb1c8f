import { beforeEach, describe, expect, it } from "vitest";
import { drag, openBoard } from "../canvas/test-board";
import { ActiveSelection, Group, Rect, type Canvas, type FabricObject } from "../model";

let canvas: Canvas;

const box = (left: number, top: number, settings: object = {}) => {
  const object = new Rect({ width: 40, height: 40, strokeWidth: 0, left, top });
  object.set(settings);
  canvas.add(object);
  canvas.renderAll();
  return object;
};

/** Drags an object by its middle, in pixels of the page element. */
const dragBy = (object: FabricObject, x: number, y: number) => {
  const start = object.getCenterPoint().transform(canvas.viewportTransform);
  return drag(canvas, start, { x: start.x + x, y: start.y + y });
};

/** What was seen on the layer above the objects while something was dragged. */
function watchColors() {
  const seen = new Set<string>();
  canvas.on("after:render", () => {
    const { data } = canvas.contextTop.getImageData(0, 0, canvas.getWidth(), canvas.getHeight());
    for (let i = 0; i < data.length; i += 4) if (data[i + 3]! > 60) seen.add(data[i]! > 128 ? "magenta" : "green");
  });
  return seen;
}

const isBlank = () => canvas.contextTop.getImageData(0, 0, canvas.getWidth(), canvas.getHeight()).data.every((value) => value === 0);

describe.each([1, 0.5])("at zoom %s", (zoom) => {
  beforeEach(async () => {
    canvas = await openBoard({ width: 1000, height: 800, zoom });
  });

  it.each([
    [-4, 500],
    [4, 500],
    [6, 506],
  ])("a centre dragged to %i beside the page's lands on %i", async (beside, center) => {
    const colors = watchColors();
    const object = box(100, 100);
    await dragBy(object, (380 + beside) * zoom, 60 * zoom);
    expect(object.getCenterPoint()).toMatchObject({ x: center, y: 180 });
    expect([...colors]).toEqual(center === 500 ? ["magenta"] : []);
    await expect.poll(isBlank).toBe(true);
  });
});

describe("beside other objects", () => {
  beforeEach(async () => {
    canvas = await openBoard({ width: 1000, height: 800 });
  });

  it("edges and centres snap, and lines show it until the drag ends", async () => {
    const colors = watchColors();
    const object = box(100, 100);
    box(300, 300);
    await dragBy(object, 203, 90);
    expect(object).toMatchObject({ left: 300, top: 190 });
    expect([...colors]).toEqual(["green"]);
    await expect.poll(isBlank).toBe(true);
  });

  it("a grouped photo snaps by what is seen of it in its frame", async () => {
    const frame = box(100, 100, { id: "frame" });
    const photo = box(90, 100, { width: 90, clipPath: new Rect({ id: "frame" }) });
    canvas.remove(frame, photo);
    canvas.add(new Group([frame, photo], { hasControls: false }));
    canvas.renderAll();
    box(300, 300);
    await drag(canvas, { x: 120, y: 120 }, { x: 323, y: 210 });
    expect(frame.getCenterPoint()).toMatchObject({ x: 320, y: 210 });
    await drag(canvas, { x: 320, y: 210 }, { x: 503, y: 210 });
    expect(frame.getCenterPoint().x).toBe(500);
    await drag(canvas, { x: 500, y: 210 }, { x: 21, y: 210 });
    expect(frame.getCenterPoint().x).toBe(20);
  });

  it("a photo that covers the page goes on doing so, whatever lies near the page's middle or edges", async () => {
    const photo = box(-300, 0, { width: 1600, height: 800, hasControls: false });
    box(300, 383);
    box(100, 3);
    await dragBy(photo, 60, 1);
    expect(photo).toMatchObject({ left: -240, top: 0 });
  });

  it("hidden and locked objects, flow copies and the selection's own members hold nothing", async () => {
    const object = box(100, 100, { id: "leader" });
    box(300, 150, { visible: false });
    box(300, 200, { locked: true });
    box(300, 250, { zunFlowObjectId: "leader" });
    await dragBy(object, 203, 17);
    expect(object).toMatchObject({ left: 303, top: 117 });

    const selection = new ActiveSelection([object, box(200, 200)], { canvas });
    canvas.setActiveObject(selection);
    const { left, top } = selection;
    await drag(canvas, { x: 310, y: 130 }, { x: 317, y: 133 });
    expect(selection).toMatchObject({ left: left + 7, top: top + 3 });
  });
});

it("a move by program doesn't snap", async () => {
  canvas = await openBoard({ width: 1000, height: 800 });
  const object = box(481, 100);
  canvas.fire("object:moving", { target: object } as never);
  expect(object.left).toBe(481);
});

it("grid lines show where a host wants them, above everything and in no design", async () => {
  canvas = await openBoard({ width: 1000, height: 800, zoom: 0.5 });
  const grid = () => canvas.getObjects().filter(({ zunTagId }) => zunTagId === "grid_lines");
  canvas.fire("zun_grid_lines_updated", { is_show: true, v: [100], h: [] });
  const object = box(0, 0);
  canvas.fire("zun_sorted", {});
  expect(canvas.getObjects()).toEqual([object, ...grid()]);
  expect(grid()).toMatchObject([{ stroke: "#f44afe", strokeWidth: 2, x1: 100.5, y2: 800 }]);
  expect(canvas.toObject().objects).toHaveLength(1);
  canvas.fire("zun_grid_lines_updated", { is_show: false, v: [100], h: [] });
  expect(grid()).toEqual([]);
});
