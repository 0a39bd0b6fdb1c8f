import { expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { addText, drag, openBoard } from "../canvas/test-board";
import type { IText, Textbox } from "../model";
import { rewriteText } from "../objects/rewrite-text";

function select(text: Textbox, start: number, end: number): void {
  text.canvas!.setActiveObject(text);
  text.enterEditing();
  Object.assign(text, { selectionStart: start, selectionEnd: end });
  text.canvas!.renderAll();
}
const placeOf = (text: Textbox, index: number) => {
  const { left, leftOffset } = text._getCursorBoundaries(index, true);
  return { x: Math.floor(text.getCenterPoint().x + left + leftOffset) + 0.5, y: 45.5 };
};

it.each([
  [0, "Jonas Anna & Mia"],
  [16, "Anna & MiaJonas "],
])("a word dragged into a field that shows the same text moves there, and no other goes (to %i)", async (place, words) => {
  const canvas = await openBoard();
  const text = addText(canvas, "Anna & Jonas Mia", { left: 20, top: 20, width: 500 });
  select(text, 7, 13);
  const field = document.body.appendChild(document.createElement("textarea"));
  field.value = text.text;
  // Moves, as a hand does it; the test runner's own drags are copies.
  field.addEventListener("dragover", (event) => {
    event.preventDefault();
    event.dataTransfer!.dropEffect = "move";
  });
  field.addEventListener("drop", (event) => {
    event.preventDefault();
    field.setRangeText(event.dataTransfer!.getData("text/plain"), place, place, "end");
    rewriteText(text as unknown as IText, field.value, field.selectionEnd);
  });
  await userEvent.dragAndDrop(canvas.upperCanvasEl, field, { sourcePosition: placeOf(text, 8), steps: 6 } as object);
  await expect.poll(() => text.text).toBe(words);
});

it("a word dragged into another text leaves those, too, that repeat its own", async () => {
  const canvas = await openBoard();
  const text = addText(canvas, "Anna & Jonas", { id: "a", left: 20, top: 20, width: 500 });
  const follower = addText(canvas, "Anna & Jonas", { zunFlowObjectId: "a", visible: false });
  addText(canvas, "Mia", { left: 20, top: 200 });
  select(text, 6, 12);
  await drag(canvas, placeOf(text, 8), { x: 30, y: 220 });
  await expect.poll(() => [text.text, follower.text]).toEqual(["Anna &", "Anna &"]);
});

it("while a word of one copy of a text is dragged, the others show all their letters", async () => {
  const canvas = await openBoard();
  const text = addText(canvas, "Anna & Jonas", { id: "a", left: 20, top: 200, width: 500, styles: { 0: { 0: { fill: "red" } } } });
  const [copy, other] = [20, 300].map((top) => addText(canvas, "", { zunFlowObjectId: "a", top })) as [Textbox, Textbox];
  text.zunUpdateFlowObject();
  copy.set({ left: 20, top: 20 });
  select(copy, 7, 12);
  const dragged = vi.fn();
  canvas.on("dragstart", dragged);
  await drag(canvas, placeOf(copy, 8), { x: 590, y: 390 });
  expect(dragged).toHaveBeenCalled();
  expect(other.styles).toEqual(text.styles);
});

it("a word that is let go just beside its text stays there, marked", async () => {
  const canvas = await openBoard();
  const text = addText(canvas, "Anna & Jonas", { left: 20, top: 20, width: 500 });
  select(text, 7, 12);
  const { x: clientX, y: clientY } = placeOf(text, 8);
  canvas.upperCanvasEl.dispatchEvent(new MouseEvent("mousedown", { clientX, clientY }));
  // As the browser tells of it: no drop, and yet a move.
  const dataTransfer = Object.defineProperty(new DataTransfer(), "dropEffect", { value: "move", configurable: true });
  for (const type of ["dragstart", "dragend"]) canvas.upperCanvasEl.dispatchEvent(new DragEvent(type, { dataTransfer, clientX, clientY }));
  expect([text.text, text.isEditing, text.getSelectedText()]).toEqual(["Anna & Jonas", true, "Jonas"]);
});

it("a picture from a web browser writes no address into a text", async () => {
  const canvas = await openBoard();
  const text = addText(canvas, "HHHH", { left: 50, top: 20 });
  const dataTransfer = new DataTransfer();
  dataTransfer.setData("text/plain", "https://example.org/photo.jpg");
  const drop = () => canvas.upperCanvasEl.dispatchEvent(new DragEvent("drop", { dataTransfer, clientX: 60, clientY: 45, bubbles: true, cancelable: true }));
  dataTransfer.items.add(new File([], "photo.jpg"));
  drop();
  expect(text.text).toBe("HHHH");
  dataTransfer.items.remove(1);
  drop();
  expect(text.text).toContain("https://example.org/photo.jpg");
});
