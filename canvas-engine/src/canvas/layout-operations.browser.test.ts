import { describe, expect, it } from "vitest";
import { type Canvas, type ElementRecord, FabricImage, type Textbox } from "../model";
import { drag, FONT, handle, openBoard } from "./test-board";

const box = (more: object = {}): ElementRecord => ({ type: "rect", id: "box", left: 10, top: 20, width: 100, height: 50, strokeWidth: 0, ...more });

const boardWith = async (...objects: ElementRecord[]) => {
  const canvas = await openBoard({ width: 1000, height: 800, objects });
  canvas.selectObjects(objects.map(({ id }) => id!));
  return canvas;
};

const placesOf = (canvas: Canvas) => canvas.getObjects().map(({ left, top }) => [Math.round(left), Math.round(top)]);

describe("aligning with the page", () => {
  it.each([
    ["center_both", [450, 375]],
    ["right", [900, 20]],
    ["bottom", [10, 750]],
    ["left", [0, 20]],
    ["nowhere", [10, 20]],
  ])("moves an object %s", async (type, place) => {
    const canvas = await boardWith(box());
    canvas.setAlignObjectsActive("page", type);
    expect(placesOf(canvas)).toEqual([place]);
  });

  it("puts the outermost corner of a turned object on the edge", async () => {
    const canvas = await boardWith(box({ left: 300, angle: 90 }));
    canvas.setAlignObjectsActive("page", "left");
    expect(placesOf(canvas)).toEqual([[50, 20]]);
  });

  it("moves a masked picture and its mask as one and selects the picture again", async () => {
    const mask = box({ id: "mask", absolutePositioned: true });
    const canvas = await boardWith(box({ id: "mask" }), box({ id: "picture", left: 0, top: 0, zunElementType: "image", clipPath: mask }));
    canvas.selectObject("picture");
    canvas.setAlignObjectsActive("page", "center_both");
    expect(placesOf(canvas)).toEqual([[450, 375], [440, 355]]);
    expect(canvas.getActiveObject()?.id).toBe("picture");
    expect(globalThis.disableSelectionListener).toBe(false);
  });
});

it("members of a selection align with its edge, turned ones by their box", async () => {
  const canvas = await boardWith(box(), box({ id: "turned", left: 300, top: 100, angle: 90 }));
  canvas.setAlignObjectsActive("items", "left");
  canvas.discardActiveObject();
  expect(placesOf(canvas)).toEqual([[10, 20], [60, 100]]);
});

describe("copies", () => {
  it("lie in a grid under one tag and ids of their own", async () => {
    const canvas = await boardWith(box());
    await canvas.orvaneAddGrid(2, 3, 10, null, 50);
    expect(placesOf(canvas)).toEqual([[0, 0], [0, 50], [105, 25], [105, 75], [210, 0], [210, 50]]);
    const objects = canvas.getObjects();
    expect(new Set(objects.map(({ zunTagId }) => zunTagId)).size).toBe(1);
    expect(new Set(objects.map(({ id }) => id)).size).toBe(6);
    expect(canvas.getActiveObject()).toBe(objects[5]);
  });

  it("of a selection keep its arrangement", async () => {
    const canvas = await boardWith(box(), box({ id: "other", left: 60, top: 120 }));
    await canvas.orvaneCreateSymmetry("50%", "none");
    canvas.discardActiveObject();
    expect(placesOf(canvas)).toEqual([[10, 20], [60, 120], [510, 20], [560, 120]]);
  });
});

it("a background picture aligns with the page, and goes without the colour", async () => {
  const canvas = await openBoard({ width: 800, height: 600 });
  canvas.backgroundColor = "#ffffff";
  canvas.backgroundImage = new FabricImage(document.createElement("canvas"), { width: 500, height: 100, scaleX: 2 });
  canvas.setAlignBackground("right");
  expect(canvas.backgroundImage.left).toBe(-200);
  canvas.deleteBackground("image");
  expect(canvas.backgroundImage).toBeUndefined();
  expect(canvas.backgroundColor).toBe("#ffffff");
});

describe.each([1, 2])("at zoom %s a text's side handle", (zoom) => {
  it("changes the width at which it wraps, down to its longest word", async () => {
    const record = { type: "textbox", text: "one two three", fontFamily: FONT, fontSize: 40, left: 20, top: 40, width: 160, strokeWidth: 0 };
    const canvas = await openBoard({ width: 400, height: 200, zoom, objects: [{ ...record, id: "text", zunElementType: "text" }] });
    canvas.selectObject("text");
    canvas.renderAll();
    const text = canvas.item(0);
    const side = handle(text, "mr");
    await drag(canvas, side, { x: side.x + 80 * zoom, y: side.y });
    expect(text.width).toBeCloseTo(240, -1);
    // On one line now, which is where the first one was.
    expect(text).toMatchObject({ scaleX: 1, left: 20, top: 40 });
    const wider = handle(text, "mr");
    await drag(canvas, wider, { x: 25 * zoom, y: wider.y });
    expect((text as Textbox).textLines).toEqual(["one", "two", "three"]);
    expect(text.top).toBeCloseTo(40);
  });
});
