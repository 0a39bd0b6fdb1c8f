import { userEvent } from "vitest/browser";
import { beforeEach, expect, it, vi } from "vitest";
import { addText, drag, handle, openBoard, press } from "../canvas/test-board";
import { ActiveSelection, Rect, util, type Canvas, type FabricObject, type Textbox } from "../model";
import type { Canvas as Engine } from "../page/canvas";
import type { PageContent } from "../loading/canvas-helper";

let canvas: Canvas;
let mask: Textbox;
let follower: Textbox;
let picture: FabricObject;

/** A text that masks a picture and has a flow copy, beside another object. */
beforeEach(async () => {
  canvas = await openBoard({ width: 800, height: 600 });
  picture = new Rect({ left: 0, top: 0, width: 800, height: 600, fill: "green", strokeWidth: 0, selectable: false, evented: false });
  canvas.add(picture);
  mask = addText(canvas, "HHHH", { id: "mask", left: 200, top: 150, width: 120, perPixelTargetFind: false });
  follower = addText(canvas, "", { id: "copy", zunFlowObjectId: "mask", zunFlowObjectPercent: 50, fill: "red", evented: false });
  canvas.add(new Rect({ id: "other", left: 50, top: 300, width: 60, height: 60 } as object));
  await canvas.zunClipPath(picture, mask);
  mask.zunUpdateFlowObject();
});

type Sight = Record<"text" | "maskCopy" | "flowCopy", unknown>;

/** What a host sees at each of these events, while `act` runs. */
async function watch(events: string[], act: () => Promise<unknown>) {
  const seen: Record<string, Sight[]> = {};
  for (const event of events) {
    const sights: Sight[] = (seen[event] = []);
    canvas.on(event as "object:moving", () => {
      sights.push({ text: outline(mask), maskCopy: outline(picture.clipPath as Textbox), flowCopy: outline(follower, 2) });
    });
  }
  await act();
  await vi.waitFor(() => expect(Object.keys(seen).filter((event) => !seen[event]!.length)).toEqual([]));
  return seen;
}

/** Each time both copies were where the text was. */
function expectInStep(seen: Record<string, Sight[]>) {
  for (const [event, sights] of Object.entries(seen)) {
    for (const { text, maskCopy, flowCopy } of sights) {
      expect({ event, copy: maskCopy }).toEqual({ event, copy: text });
      expect({ event, copy: flowCopy }).toEqual({ event, copy: text });
    }
  }
}

/** Text, alignment, centre, angle and size as they are on the page. */
function outline(text: Textbox, factor = 1) {
  const { angle, scaleX, scaleY, translateX, translateY } = util.qrDecompose(text.calcTransformMatrix());
  const round = (value: number) => Math.round(value * 100) / 100 + 0;
  return [text.text, text.textAlign, text.width, ...[angle, scaleX * factor, scaleY * factor, translateX, translateY].map(round)];
}

const ends = ["object:modified", "after:render"];

it("dragged alone, both copies go with the text", async () => {
  const seen = await watch(["object:moving", "object:moved", ...ends], () => drag(canvas, { x: 215, y: 175 }, { x: 330, y: 260 }));
  expectInStep(seen);
  expect(mask.left).toBeGreaterThan(300);
});

it("a mask takes along what it cuts out of each picture that it holds", async () => {
  const other = new Rect({ left: 0, top: 0, width: 400, height: 600, evented: false });
  canvas.insertAt(0, other);
  await canvas.zunClipPath(other, mask);
  await drag(canvas, { x: 215, y: 175 }, { x: 330, y: 260 });
  for (const held of [other, picture]) expect(outline(held.clipPath as Textbox)).toEqual(outline(mask));
});

it("put back by an undo, and dragged again", async () => {
  const before = canvas.toObject() as PageContent;
  await drag(canvas, { x: 215, y: 175 }, { x: 330, y: 260 });
  await (globalThis.orvaneEngine as Engine).reloadCanvas(before);
  [picture, mask, follower] = canvas.getObjects() as [FabricObject, Textbox, Textbox];
  expect(mask.left).toBe(200);
  expectInStep(await watch(["object:moving", ...ends], () => drag(canvas, { x: 215, y: 175 }, { x: 330, y: 260 })));
});

it("snapping to the page's centre takes both copies along", async () => {
  const seen = await watch(["object:moving", ...ends], () => drag(canvas, { x: 215, y: 175 }, { x: 357, y: 175 }));
  expectInStep(seen);
  expect(mask.getCenterPoint().x).toBe(400);
});

it("turned and scaled by their handles", async () => {
  await press(canvas, { x: 215, y: 175 });
  const turned = await watch(["object:rotating", "object:rotated", ...ends], () => drag(canvas, handle(mask, "mtr"), { x: 400, y: 150 }));
  expectInStep(turned);
  expect(mask.angle).toBeGreaterThan(30);

  const { x, y } = handle(mask, "br");
  const scaled = await watch(["object:scaling", "object:scaled", ...ends], () => drag(canvas, { x, y }, { x, y: y + 80 }));
  expectInStep(scaled);
  expect(mask.scaleX).toBeGreaterThan(1.2);
});

it("with another object: dragged, turned and scaled as members of a selection", async () => {
  const selection = new ActiveSelection([mask, canvas.getItem("other")!], { canvas });
  canvas.setActiveObject(selection);
  canvas.renderAll();
  expectInStep(await watch(["object:moving", "object:moved", ...ends], () => drag(canvas, { x: 215, y: 175 }, { x: 260, y: 160 })));
  expectInStep(await watch(["object:rotating", "object:rotated", ...ends], () => drag(canvas, handle(selection, "mtr"), { x: 330, y: 120 })));
  const { x, y } = handle(selection, "br");
  expectInStep(await watch(["object:scaling", "object:scaled", ...ends], () => drag(canvas, { x, y }, { x: x + 50, y: y + 30 })));
  const { angle, scaleX } = selection;
  expect([angle, scaleX].map((value) => value > 1)).toEqual([true, true]);

  canvas.discardActiveObject();
  expect(outline(picture.clipPath as Textbox)).toEqual(outline(mask));
});

it("typed into, which may change how it is justified", async () => {
  mask.set({ textAlign: "justify", zunStyles: { justified: true } });
  await press(canvas, { x: 245, y: 175 });
  await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 245, y: 175 } } as object);
  expectInStep(await watch(["text:changed", "after:render"], () => userEvent.keyboard("Abc and more")));
  expect(mask).toMatchObject({ text: "Abc and more", textAlign: "justify-left" });
});

it("typed into, and a letter of it dragged: the others go on showing the picture", async () => {
  await press(canvas, { x: 245, y: 175 });
  await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 245, y: 175 } } as object);
  await userEvent.keyboard("Abc");
  Object.assign(mask, { selectionStart: 0, selectionEnd: 1 });
  const dragged = vi.fn();
  canvas.on("dragstart", dragged);
  await drag(canvas, { x: 210, y: 175 }, { x: 700, y: 500 });
  expect(dragged).toHaveBeenCalled();
  expect((picture.clipPath as Textbox).styles).toEqual({});
});

it("opened by a double click, though the picture lies over it", async () => {
  picture.set({ selectable: true, evented: true });
  canvas.bringObjectToFront(picture);
  await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 210, y: 175 } } as object);
  await userEvent.keyboard("{Control>}a{/Control}New");
  expect([mask.text, (picture.clipPath as Textbox).text]).toEqual(["New", "New"]);
});
