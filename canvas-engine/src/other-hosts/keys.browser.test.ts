import { userEvent } from "vitest/browser";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { openBoard } from "../canvas/test-board";
import { Rect, type Canvas, type FabricObject } from "../model";
import type { Canvas as Engine } from "../page/canvas";

let canvas: Canvas;
let object: FabricObject;
let seen: string[];

const open = async (zoom = 1) => {
  (globalThis.orvaneEngine as Engine | undefined)?.events.remove();
  canvas = await openBoard({ zoom });
  object = new Rect({ left: 100, top: 100, width: 50, height: 50 });
  canvas.add(object);
  canvas.setActiveObject(object);
  // A move on the board before may still come to rest.
  const told: string[] = (seen = []);
  for (const event of ["zun_object_moving", "object:modified", "zun_undo", "zun_redo"] as const) canvas.on(event, () => told.push(event));
};

beforeEach(async () => {
  vi.spyOn(globalThis, "navigator", "get").mockReturnValue({ ...navigator, userAgent: "Linux" });
  await open();
});

describe("the arrow keys", () => {
  it.each([
    [1, "{ArrowRight}", [103, 100]],
    [1, "{Shift>}{ArrowUp}{/Shift}", [100, 82]],
    [1.75, "{ArrowLeft}", [98, 100]],
    [3, "{Shift>}{ArrowDown}{/Shift}", [100, 116]],
  ])("at zoom %s, %s moves to %j", async (zoom, keys, place) => {
    await open(zoom);
    await userEvent.keyboard(keys);
    expect([object.left, object.top]).toEqual(place);
  });

  it("tell of each step, and once of the whole move when they rest", async () => {
    // At once: between real presses, a busy computer rests by itself.
    for (let i = 0; i < 3; i += 1) document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowRight", bubbles: true }));
    expect(seen).toEqual(Array(3).fill("zun_object_moving"));
    await vi.waitFor(() => expect(seen).toEqual([...Array(3).fill("zun_object_moving"), "object:modified"]));
  });
});

it("undo and redo are left to the host", async () => {
  await userEvent.keyboard("{Control>}z{Shift>}z{/Shift}y{/Control}");
  expect(seen).toEqual(["zun_undo", "zun_undo", "zun_redo"]);
});

it("what is typed into a field is meant for the field; a checkbox takes no text", async () => {
  const field = document.createElement("input");
  document.body.append(field);
  field.focus();
  await userEvent.keyboard("{ArrowRight}{Delete}");
  expect(canvas.getObjects()).toEqual([object]);
  expect(object.left).toBe(100);
  field.type = "checkbox";
  await userEvent.keyboard("{ArrowRight}{Delete}");
  expect(object.left).toBe(103);
  expect(canvas.getObjects()).toEqual([]);
});

it("backspace deletes on a Mac only", async () => {
  await userEvent.keyboard("{Backspace}");
  expect(canvas.getObjects()).toEqual([object]);
  vi.spyOn(globalThis, "navigator", "get").mockReturnValue({ ...navigator, userAgent: "Mac OS X" });
  await userEvent.keyboard("{Backspace}");
  expect(canvas.getObjects()).toEqual([]);
});
