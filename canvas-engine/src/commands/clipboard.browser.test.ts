import { beforeEach, describe, expect, it, vi } from "vitest";
import { addText, openBoard } from "../canvas/test-board";
import { ActiveSelection, FabricImage, Group, Rect, reviveObject, type Canvas, type ElementRecord, type FabricObject } from "../model";
import { ContextMenu } from "../other-hosts/context-menu";

let canvas: Canvas;
const menu = new ContextMenu();

const box = (id: string, left: number, settings: object = {}) => {
  const object = new Rect({ left, top: 10, width: 20, height: 20 });
  object.set({ id, ...settings });
  canvas.add(object);
  return object;
};
const places = (objects: FabricObject[]) => objects.map((object) => object.getXY().x);
const isNewId = expect.stringMatching(/^[0-9a-f]{24}$/);

beforeEach(async () => {
  canvas = await openBoard();
  globalThis.zunCopyObject = undefined;
});

describe("pasting", () => {
  it("lands 40 further each time, with a new id, and can be pressed", async () => {
    canvas.setActiveObject(box("a", 100, { evented: false }));
    const announced = vi.fn();
    canvas.on("zun:data_changed", announced);
    menu.copy(canvas);
    await menu.paste(canvas);
    await menu.paste(canvas);
    const [, first, second] = canvas.getObjects();
    expect([first, second].map((copy) => [copy!.left, copy!.top])).toEqual([[140, 50], [180, 90]]);
    expect(first).toMatchObject({ id: isNewId, evented: true });
    expect(second!.id).not.toBe(first!.id);
    expect(canvas.getActiveObject()).toBe(second);
    expect(globalThis.zunCopyObject!.left).toBe(180);
    expect(announced).toHaveBeenCalledTimes(2);
  });

  it("lands by the middle of a page that ends before its place, and goes on from there", async () => {
    canvas.setActiveObject(box("a", 100));
    menu.copy(canvas);
    Object.assign(canvas, { zun_canvas_width: 120, zun_canvas_height: 120 });
    // The second begins before the first has landed; the third would lie beside the page again, and on the first.
    await Promise.all([menu.paste(canvas), menu.paste(canvas)]);
    await menu.paste(canvas);
    expect(canvas.getObjects().slice(1).map((copy) => copy.getCenterPoint().x)).toEqual([80, 120, 90]);
  });

  it("lands by the middle, too, where a mere edge of it would be seen; what hangs over the edge stays there", async () => {
    Object.assign(canvas, { zun_canvas_width: 600, zun_canvas_height: 600 });
    for (const [left, lands] of [[550, 320], [500, 590]] as const) {
      canvas.setActiveObject(box("logo", left, { width: 100, strokeWidth: 0 }));
      menu.copy(canvas);
      await menu.paste(canvas);
      expect(canvas.getActiveObject()!.getCenterPoint().x).toBe(lands);
    }
  });

  it("a selection comes as a selection, on top in its order; what belonged together still does", async () => {
    const text = addText(canvas, "Hi", { id: "leader", left: 100 });
    const copy = addText(canvas, "", { id: "copy", zunFlowObjectId: "leader" });
    const picture = box("picture", 200);
    await canvas.zunClipPath(picture, text);
    canvas.setActiveObject(new ActiveSelection([text, copy, picture], { canvas }));
    const before = places([text, copy, picture]);
    menu.copy(canvas);
    await menu.paste(canvas);
    const pasted = canvas.getObjects().slice(3);
    expect(pasted.map(({ type }) => type)).toEqual(["textbox", "textbox", "rect"]);
    expect(canvas.getActiveObjects()).toEqual(pasted);
    canvas.discardActiveObject();
    expect(places(pasted)).toEqual(before.map((left) => left + 40));
    const [newText, newCopy, newPicture] = pasted;
    expect(newText!.id).toEqual(isNewId);
    expect([newCopy!.zunFlowObjectId, newPicture!.clipPath!.id]).toEqual([newText!.id, newText!.id]);
  });

  it("a picture without its mask keeps its cut", async () => {
    const [text, picture] = [addText(canvas, "Hi", { id: "mask" }), box("picture", 200)];
    await canvas.zunClipPath(picture, text);
    canvas.setActiveObject(picture);
    menu.copy(canvas);
    canvas.remove(text);
    await menu.paste(canvas);
    await menu.paste(canvas);
    const cuts = canvas.getObjects().map(({ left, top, clipPath }) => [clipPath!.left - left, clipPath!.top - top]);
    expect(cuts).toEqual([cuts[0], cuts[0], cuts[0]]);
  });

  it("a picture is cut by the words that its mask has now, where it stands now", async () => {
    const [text, picture] = [addText(canvas, "Hi", { id: "mask" }), box("picture", 200)];
    await canvas.zunClipPath(picture, text);
    canvas.setActiveObject(picture);
    menu.copy(canvas);
    canvas.setActiveObject(text);
    text.set({ left: 300, text: "Ho" });
    canvas.fire("zun_after_object_update", { type: "moving" });
    await menu.paste(canvas);
    expect(canvas.item(2).clipPath).toMatchObject({ text: "Ho", absolutePositioned: true });
    expect(canvas.item(2).clipPath!.getCenterPoint()).toEqual(text.getCenterPoint());
  });

  it("a group's copy holds elements of its own, which belong to each other", async () => {
    const [text, copy, picture] = [addText(canvas, "Hi", { id: "leader" }), addText(canvas, "Hi", { id: "copy", zunFlowObjectId: "leader" }), box("picture", 0)];
    await canvas.zunClipPath(picture, text);
    canvas.remove(text, copy, picture);
    canvas.add(new Group([new Group([text, copy]), picture]));
    canvas.setActiveObject(canvas.item(0));
    await menu.duplicate(canvas);
    const [texts, newPicture] = (canvas.item(1) as Group).getObjects() as [Group, FabricObject];
    const [newText, newCopy] = texts.getObjects();
    expect([text.id, picture.clipPath!.id, newText!.id]).toEqual(["leader", "leader", isNewId]);
    expect([newCopy!.zunFlowObjectId, newPicture.clipPath!.id]).toEqual([newText!.id, newText!.id]);
    expect(newPicture.clipPath!.getCenterPoint()).toEqual(newText!.getCenterPoint());
  });
});

it("a video clip is pasted with its picture", async () => {
  const videoSrc = new URL("../loading/fixtures/red-then-green.mp4", import.meta.url).href;
  canvas.add(await reviveObject({ type: "image", src: "", videoSrc, width: 32, height: 32 }));
  canvas.setActiveObject(canvas.item(0));
  await menu.duplicate(canvas);
  expect((canvas.item(1) as FabricImage).getElement()).toMatchObject({ videoWidth: 32 });
});

it("a duplicate replaces what was copied before", async () => {
  const [a, b] = [box("a", 0), box("b", 100)];
  canvas.setActiveObject(a);
  menu.copy(canvas);
  canvas.setActiveObject(b);
  await menu.duplicate(canvas);
  await menu.paste(canvas);
  expect(places(canvas.getObjects())).toEqual([0, 100, 140, 180]);
});

describe("cutting", () => {
  it("removes the selection at once, and a paste right after brings it back", async () => {
    canvas.setActiveObject(box("a", 100));
    menu.cut(canvas);
    expect(canvas.getObjects()).toEqual([]);
    await menu.paste(canvas);
    expect(places(canvas.getObjects())).toEqual([140]);
  });

  it("loses nothing when the picture's file is gone", async () => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const stored = { type: "image", src: "/gone.png", left: 10, top: 10, width: 30, height: 30, zunName: "Beach" };
    const picture = new FabricImage(document.createElement("canvas"), { left: 10 });
    picture.toObject = () => stored as never;
    canvas.add(picture);
    canvas.setActiveObject(picture);
    menu.cut(canvas);
    await menu.paste(canvas);
    expect(canvas.item(0).toObject()).toMatchObject({ ...stored, left: 50, top: 50 });
  });
});

it("without a selection nothing is copied, cut or duplicated, and what was copied stays", async () => {
  const kept = await reviveObject({ type: "rect", left: 7 } as ElementRecord);
  globalThis.zunCopyObject = kept;
  menu.copy(canvas);
  menu.cut(canvas);
  menu.delete(canvas);
  await menu.duplicate(canvas);
  expect(canvas.getObjects()).toEqual([]);
  expect(globalThis.zunCopyObject).toBe(kept);
});
