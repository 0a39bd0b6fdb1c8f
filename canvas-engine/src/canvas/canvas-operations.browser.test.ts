/*
 * Checks deleting, mask release, lookup by id, colour picking, shuffling and frame masks on a real
 * canvas in a browser. Each test starts on a board opened for it and adds objects through `box`
 * and `addText`. Results are mostly read back as lists of ids in stacking order, so these tests
 * also fail if the order changes.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ActiveSelection, FabricImage, Rect, type Canvas, type FabricObject } from "../model";
import { addText, openBoard, press } from "./test-board";

let canvas: Canvas;

/**
 * Without a stroke the object measures exactly 50 × 50, so positions and presses can be worked
 * out. `settings` come after the id and may override it.
 */
const box = (id: string, settings: object = {}) => {
  const object = new Rect({ width: 50, height: 50, strokeWidth: 0 });
  object.set({ id, ...settings });
  canvas.add(object);
  return object;
};
const ids = () => canvas.getObjects().map(({ id }) => id);
/**
 * A single object is made active itself; several are wrapped in a selection, as the canvas
 * expects.
 */
const select = (...objects: FabricObject[]) =>
  canvas.setActiveObject(objects.length === 1 ? objects[0]! : new ActiveSelection(objects, { canvas }));

beforeEach(async () => {
  canvas = await openBoard();
});

describe("deleting", () => {
  it("a mask takes what it masks along, and a text its flow copies; a masked picture leaves its mask", async () => {
    const mask = addText(canvas, "Hi", { id: "mask" });
    const picture = box("picture");
    box("copy", { zunFlowObjectId: "mask" });
    await canvas.zunClipPath(picture, mask);
    // Only the picture goes here, so the mask and its copy have to survive. A new picture is then
    // masked to try the other direction, where deleting the mask clears the board.
    canvas.deleteObject("picture");
    expect(ids()).toEqual(["mask", "copy"]);
    await canvas.zunClipPath(box("picture"), mask);
    select(mask);
    canvas.deleteActiveObjects();
    expect(ids()).toEqual([]);
  });

  it("a selection leaves a protected mask and what it masks; its flow copies and the rest go", async () => {
    // The protection sits on the mask alone, yet the picture it masks has to stay too. The copy
    // goes although it was never selected.
    const mask = addText(canvas, "Hi", { id: "mask", zunTurnOffDelete: true });
    await canvas.zunClipPath(box("picture"), mask);
    box("copy", { zunFlowObjectId: "mask" });
    select(mask, box("other"));
    canvas.deleteActiveObjects();
    expect(ids()).toEqual(["mask", "picture"]);
    expect(canvas.getActiveObject()).toBeUndefined();
    // The mask that stays must also have left the selection, or its coordinates would remain
    // relative to a group that is gone.
    expect(mask.group).toBeUndefined();
  });
});

it("releasing an inverted mask shows it again; a locked picture stays unselectable", async () => {
  // The mask starts invisible, and its colour is there to show that releasing changes the
  // inversion and keeps the other styles.
  const mask = addText(canvas, "Hi", { id: "mask", opacity: 0, zunStyles: { color: "red", clipToInverted: true } });
  const picture = box("picture", { selectable: false, evented: false, locked: true });
  await canvas.zunClipPath(picture, mask);
  // Listening starts only after the masking, so the single call counted at the end belongs to the
  // release.
  const announced = vi.fn();
  canvas.on("zun:data_changed", announced);
  canvas.zunUnClipPath(picture, mask);
  expect(mask).toMatchObject({ opacity: 1, perPixelTargetFind: true, zunStyles: { color: "red", clipToInverted: false } });
  expect(picture).toMatchObject({ clipPath: undefined, selectable: false });
  expect(announced).toHaveBeenCalledOnce();
});

it("objects are found and selected by id", () => {
  const [unnamed, a, b] = [box(""), box("a"), box("b")];
  expect([canvas.getItem(""), canvas.getItem("b"), canvas.getIndexById(""), canvas.getIndexById("x")]).toEqual([null, b, 0, null]);
  // The ids are asked for as b, a, but the result follows the stacking order, and the unknown x is
  // passed over.
  canvas.selectObjects(["b", "a", "x"]);
  expect(canvas.getActiveObjects()).toEqual([a, b]);
  canvas.selectObjects(["b"]);
  expect(canvas.getActiveObject()).toBe(b);
  canvas.selectObjects([""]);
  expect(canvas.getActiveObject()).toBeUndefined();
  expect(unnamed.canvas).toBe(canvas);
});

describe("while the eye dropper is on", () => {
  // The switch is global and would leak into later tests if it weren't turned off.
  afterEach(() => {
    globalThis.eyeDropper = false;
  });

  it("a press picks a colour and leaves the selection alone, at every zoom", async () => {
    canvas = await openBoard({ zoom: 2 });
    const selected = box("selected", { left: 200, top: 100 });
    box("orange", { fill: "#ff8000" });
    select(selected);
    globalThis.eyeDropper = true;
    let picked: string | undefined;
    canvas.on("mouse:down", (event) => {
      picked = canvas.getColorEyeDropper(event);
    });
    // At zoom 2 the box of 50 covers 100 pixels, so a press at 80 hits it; a lookup that ignored
    // the zoom would miss. The second press lands on empty page, which would normally clear the
    // selection.
    await press(canvas, { x: 80, y: 80 });
    expect(picked).toBe("#ff8000");
    await press(canvas, { x: 20, y: 500 });
    expect(canvas.getActiveObject()).toBe(selected);
  });
});

describe("shuffling", () => {
  // Always takes the first of what is left, which exchanges two and turns three around.
  beforeEach(() => void vi.spyOn(Math, "random").mockReturnValue(0));
  // The fixed random value has to be taken back, or it would also govern the tests that follow.
  afterEach(() => void vi.restoreAllMocks());

  // The id holds the kind and the starting place, so an entry such as image10: 100 reads as a move
  // from 10 to 100.
  const add = (kind: string, left: number, settings: object = {}) => box(kind + left, { left, top: 0, zunElementType: kind, ...settings });
  const places = () => Object.fromEntries(canvas.getObjects().map(({ id, left }) => [id, left]));

  it("exchanges pictures, each with the text beside it", () => {
    // Each text starts 20 to the right of its picture and has to keep that distance: 30 goes to
    // 120 as its picture goes from 10 to 100.
    for (const left of [10, 100]) {
      add("image", left);
      add("text", left + 20);
    }
    canvas.shuffleElements();
    expect(places()).toEqual({ image10: 100, text30: 120, image100: 10, text120: 30 });
  });

  it("leaves locked objects, shapes and a text without a partner in the new place", () => {
    // The pictures turn around, 10 to 100, 100 to 200 and 200 to 10. The text at 30 stays because
    // the pictures at 100 and 200 have no text whose place it could take.
    [10, 100, 200].forEach((left) => add("image", left));
    add("text", 30);
    add("image", 300, { locked: true });
    add("shape", 400);
    canvas.shuffleElements();
    expect(places()).toEqual({ image10: 100, image100: 200, image200: 10, text30: 30, image300: 300, shape400: 400 });
  });
});

it("a picture's mask that is a frame picture works as a mask too", async () => {
  // The mask is a picture itself, marked as able to clip. `absolutePositioned` makes the clip path
  // count in page coordinates instead of the masked picture's own.
  const frame = new FabricImage(document.createElement("canvas"));
  frame.set({ id: "frame", zunCanClipPath: true });
  canvas.add(frame);
  const picture = box("picture");
  await canvas.zunClipPath(picture, frame);
  expect(picture.clipPath).toMatchObject({ id: "frame", absolutePositioned: true });
});
