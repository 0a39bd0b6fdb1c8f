import { describe, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { ActiveSelection, Line, Path, Point, Rect } from "../model";
import { addText, drag, openBoard, press } from "./test-board";

/** Two lines of letters, far apart, over a rectangle that fills the page. */
async function textOverBox({ zoom = 1, angle = 0 } = {}) {
  const canvas = await openBoard({ zoom });
  const box = new Rect({ left: 0, top: 0, width: 600, height: 400, fill: "#ddd" });
  canvas.add(box);
  const text = addText(canvas, "HHHH\nHHHH", { left: 200, top: 60, lineHeight: 3, angle });
  /** A place on the canvas element, given from the text's corner in page units and on in screen pixels. */
  const at = (x: number, y: number, pixelsRight = 0) =>
    new Point(x - text.width / 2 + pixelsRight / zoom, y - text.height / 2)
      .transform(text.calcTransformMatrix())
      .transform(canvas.viewportTransform);
  return { canvas, box, text, at, lineEnd: text.calcTextWidth() };
}

describe.each([{ zoom: 1 }, { zoom: 2 }, { angle: 30 }])("a text on a page with %o", (setting) => {
  it("is hit on its letters and up to 10 pixels beside them, and lets what lies beneath through elsewhere", async () => {
    const { canvas, box, text, at, lineEnd } = await textOverBox(setting);
    const places = [
      { place: at(10, 25), target: text },
      { place: at(lineEnd, 25, 2), target: text },
      { place: at(lineEnd, 25, 18), target: box },
      { place: at(60, 95), target: box },
    ];
    for (const { place, target } of places) {
      canvas.discardActiveObject();
      await press(canvas, place);
      expect(canvas.getActiveObject()?.type).toBe(target.type);
    }
  });
});

it("a text being edited is hit anywhere in its box, and a little beside its lines", async () => {
  const { canvas, text, at } = await textOverBox();
  canvas.setActiveObject(text);
  text.enterEditing();
  await press(canvas, at(200, 95));
  expect(text.isEditing).toBe(true);
  await drag(canvas, at(0, 25, -6), at(200, 25));
  expect(text.getSelectedText()).toBe("HHHH");
  await press(canvas, at(0, 25, -14));
  expect(text.isEditing).toBe(false);
});

it.each([false, true])("a double click above the point of a large price chooses it, also before a box: %s", async (hasBox) => {
  const canvas = await openBoard();
  if (hasBox) canvas.add(new Rect({ left: 0, top: 0, width: 600, height: 400, fill: "#ddd" }));
  const text = addText(canvas, "1.20", { left: 50, top: 50, fontSize: 200, width: 500 });
  const { left } = text.__charBounds[0]![1]!;
  for (const { y, chosen } of [{ y: 300, chosen: "" }, { y: 120, chosen: "1.20" }]) {
    await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 50 + left + 10, y } });
    expect(text.isEditing && text.getSelectedText()).toBe(chosen || false);
  }
});

it.each([
  ["a line", new Line([45, 65, 130, 65], { stroke: "#000", strokeWidth: 6 })],
  ["a thin bar", new Rect({ left: 45, top: 63, width: 85, height: 3, strokeWidth: 0 })],
])("a double click on a price that is crossed out by %s opens it, but none behind a card", async (_, line) => {
  const canvas = await openBoard();
  const text = addText(canvas, "98,75", { left: 50, top: 50, fontSize: 24 });
  canvas.add(line);
  const isOpened = async () => {
    await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 60, y: 65 } });
    return text.isEditing;
  };
  expect(await isOpened()).toBe(true);
  text.exitEditing();
  canvas.insertAt(1, new Rect({ left: 0, top: 0, width: 600, height: 400, fill: "#ddd" }));
  expect(await isOpened()).toBe(false);
});

it("a double click on the line below a heading leaves the heading closed", async () => {
  const canvas = await openBoard();
  const heading = addText(canvas, "Chapter", { left: 50, top: 50, fontSize: 36 });
  const line = new Line([50, 86, 150, 86], { stroke: "#000", strokeWidth: 2 });
  canvas.add(line);
  await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 100, y: 86 } });
  expect([heading.isEditing, canvas.getActiveObject()]).toEqual([false, line]);
});

it("a double click on a photo opens no price that it hides, when all is chosen", async () => {
  const canvas = await openBoard();
  const text = addText(canvas, "1.20", { left: 50, top: 50, fontSize: 200, width: 500 });
  canvas.add(new Rect({ left: 0, top: 0, width: 600, height: 400, fill: "#ddd" }));
  canvas.setActiveObject(new ActiveSelection(canvas.getObjects(), { canvas }));
  await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 200, y: 150 } });
  expect(text.isEditing).toBe(false);
});

it.each(["on its first letter", "above its point"])("a double click on a price opens it, though the box of the open one reaches over it: %s", async (where) => {
  const canvas = await openBoard();
  const old = addText(canvas, "4.90", { left: 50, top: 50, fontSize: 150 });
  const now = addText(canvas, "3", { left: 20, top: 50, width: 530, fontSize: 150, textAlign: "right" });
  canvas.setActiveObject(now);
  now.enterEditing();
  const x = where === "above its point" ? old.__charBounds[0]![1]!.left + 8 : 40;
  await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 50 + x, y: 115 } });
  expect([old.isEditing, now.isEditing]).toEqual([true, false]);
});

it.each(["alone", "with the next one"])("a double click on a calendar's small number opens it, though a handle lies over it once it is chosen %s", async (how) => {
  const canvas = await openBoard();
  const text = addText(canvas, "31", { left: 50, top: 50, width: 24, fontSize: 15 });
  const next = addText(canvas, "2", { left: 110, top: 50, width: 24, fontSize: 15 });
  if (how !== "alone") canvas.setActiveObject(new ActiveSelection([text, next], { canvas }));
  await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 53, y: 59 } });
  expect(text.isEditing && text.getSelectedText()).toBe("31");
  await press(canvas, { x: 72, y: 59 });
  expect([text.selectionStart, text.selectionEnd]).toEqual([2, 2]);
});

it("a click on a small number and a quick drag of its handle open nothing", async () => {
  const canvas = await openBoard();
  const text = addText(canvas, "31", { left: 50, top: 50, width: 24, fontSize: 15 });
  await press(canvas, { x: 53, y: 59 });
  await drag(canvas, { x: 53, y: 59 }, { x: 43, y: 59 });
  canvas.upperCanvasEl.dispatchEvent(new MouseEvent("dblclick", { detail: 2, clientX: 44, clientY: 59 }));
  expect([text.width, text.isEditing]).toEqual([expect.not.closeTo(24), false]);
});

it("a click behind a line that is typed goes on there, also over a large pale number", async () => {
  const canvas = await openBoard();
  addText(canvas, "HHHH", { left: 20, top: 20, width: 560, fontSize: 200, opacity: 0.2 });
  const text = addText(canvas, "Tea", { left: 50, top: 60, width: 400 });
  canvas.setActiveObject(text);
  text.enterEditing();
  for (const x of [200, 240, 280]) await press(canvas, { x, y: 85 });
  expect([text.isEditing, text.selectionStart]).toEqual([true, 3]);
});

it("a double click between two lines that are typed chooses a word there, also over a large pale number", async () => {
  const canvas = await openBoard();
  addText(canvas, "HHHH", { left: 20, top: 20, width: 560, fontSize: 200, opacity: 0.2 });
  const text = addText(canvas, "Tea\nCake", { left: 50, top: 60, lineHeight: 2 });
  canvas.setActiveObject(text);
  text.enterEditing();
  await userEvent.dblClick(canvas.upperCanvasEl, { position: { x: 70, y: 60 + text.getHeightOfLine(0) * 0.8 } });
  expect([text.isEditing, text.getSelectedText()]).toEqual([true, "Tea"]);
});

it("a mask that cuts its outline out is invisible, and hit anywhere in its box", async () => {
  const { canvas, text, at } = await textOverBox();
  text.set({ opacity: 0, perPixelTargetFind: false });
  await press(canvas, at(200, 95));
  expect(canvas.getActiveObject()).toBe(text);
});

it.each([
  ["drawn", new Rect({ left: 100, top: 100, width: 200, height: 0.6, strokeWidth: 0 })],
  ["dashed", new Path("M0 0H200", { left: 100, top: 100, strokeWidth: 0.6, stroke: "#000", strokeDashArray: [10, 6] })],
])("a thin line that was %s is hit by a hand that isn't steady", async (_, line) => {
  const canvas = await openBoard({ zoom: 1.5 });
  canvas.add(new Rect({ left: 0, top: 0, width: 600, height: 400, fill: "#ddd" }), line);
  for (const beside of [-3, 3]) {
    canvas.discardActiveObject();
    await press(canvas, { x: 200, y: 150 + beside });
    expect(canvas.getActiveObject()?.type).toBe(line.type);
  }
});

it("of small things, the nearest is hit: a bar, not the next one, a word, not the line under it, and the line, not the word", async () => {
  const canvas = await openBoard({ zoom: 0.25 });
  const [first, next, under] = [40, 56, 272].map((top) => new Rect({ left: 40, top, width: 400, height: top < 100 ? 16 : 2, strokeWidth: 0 }));
  canvas.add(first!, next!, under!);
  const word = addText(canvas, "HHHH", { left: 40, top: 200 });
  for (const front of [word, under]) {
    canvas.bringObjectToFront(front!);
    for (const [y, hit] of [[11, first], [57, word], [67, under], [71, under]] as const) {
      canvas.discardActiveObject();
      await press(canvas, { x: 15, y });
      expect(canvas.getActiveObject()).toBe(hit);
    }
  }
});

it("of a double line, the nearer one is hit", async () => {
  const canvas = await openBoard();
  const [upper, lower] = [100, 105].map((top) => new Rect({ left: 40, top, width: 400, height: 1, strokeWidth: 0 }));
  canvas.add(upper!, lower!);
  for (const [y, hit] of [[98, upper], [102, upper], [104, lower], [107, lower]] as const) {
    canvas.discardActiveObject();
    await press(canvas, { x: 200, y });
    expect(canvas.getActiveObject()).toBe(hit);
  }
});

it("between the lines of a table that is seen from afar, its row is hit", async () => {
  const canvas = await openBoard({ zoom: 0.25 });
  const row = new Rect({ left: 40, top: 40, width: 400, height: 32, strokeWidth: 0 });
  canvas.add(row, ...[39, 71].map((top) => new Rect({ left: 40, top, width: 400, height: 2, strokeWidth: 0 })));
  await press(canvas, { x: 50, y: 14 });
  expect(canvas.getActiveObject()).toBe(row);
});

it("letters are chosen from a little before the first one, also beside a bar", async () => {
  const canvas = await openBoard();
  canvas.add(new Rect({ left: 40, top: 40, width: 4, height: 60, strokeWidth: 0 }));
  const text = addText(canvas, "Tea", { left: 53, top: 50 });
  canvas.setActiveObject(text);
  text.enterEditing();
  await drag(canvas, { x: 47, y: 70 }, { x: 300, y: 70 });
  expect([text.isEditing, text.getSelectedText()]).toEqual([true, "Tea"]);
});
