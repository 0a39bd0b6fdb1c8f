import type { model } from "@wenucraft/canvas-engine";
import { afterEach, expect, test } from "vitest";
import { openDesign, shape, words } from "../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

let open: Open;
afterEach(() => open.close());

test("what a text masks follows the text's look and place, alone and among others", async () => {
  const text = words("t", "Tea", { left: 100, top: 100 });
  const masked = shape("photo", { left: 50, top: 50, width: 200, height: 200, clipPath: { ...text, absolutePositioned: true } });
  open = await openDesign([{ elements: [masked, text, shape("other", { left: 10, top: 10 })] }]);
  const { bridge } = open;
  const mask = () => open.object("photo").clipPath as model.IText;
  const standsOnText = () => expect(mask().getCenterPoint().distanceFrom(open.object("t").getCenterPoint())).toBeCloseTo(0, 3);

  bridge.selectLayer("t");
  expect(bridge.selection()).toMatchObject({ masks: ["photo"], motion: { textAnimations: false } });
  bridge.toggleBold();
  bridge.toggleItalic();
  bridge.pickFont("Georgia");
  bridge.setParagraph({ textAlign: "right", lineHeight: 2, charSpacing: 50 });
  bridge.applyEach({ fontSize: 40 });
  expect(mask()).toMatchObject({ fontWeight: "bold", fontStyle: "italic", fontFamily: "Georgia", textAlign: "right", lineHeight: 2, charSpacing: 50, fontSize: 40 });
  bridge.nudge(30, 0);
  standsOnText();

  bridge.selectAll();
  bridge.toggleBold();
  expect(mask().fontWeight).toBe("normal");
  bridge.rotateBy(90);
  standsOnText();
  bridge.alignSelected("left");
  bridge.clearSelection();
  standsOnText();
  await bridge.undo();
  standsOnText();
});

test("groups that were copied with their members' ids move without each other, and opening them is no change", async () => {
  const text = words("t", "Tea", { left: 100, top: 100 });
  const group = (id: string, left: number) => shape(id, {
    type: "group", zunElementType: "group", left, top: 0, width: 200, height: 200,
    objects: [{ ...text, left: 0, top: 0 }, shape("photo", { clipPath: { ...text, left, absolutePositioned: true } })],
  });
  open = await openDesign([{ elements: [group("original", 0), group("copy", 200)] }]);
  const cut = (id: string) => (open.object(id) as model.Group).getObjects()[1]!.clipPath!;
  expect([open.bridge.dirty(), open.bridge.canUndo()]).toEqual([false, false]);
  for (const [moved, other] of [["original", "copy"], ["copy", "original"]] as const) {
    const before = [moved, other].map((id) => cut(id).getCenterPoint());
    open.bridge.selectLayer(moved);
    open.bridge.nudge(0, 30);
    expect([moved, other].map((id, index) => cut(id).getCenterPoint().distanceFrom(before[index]!) < 1)).toEqual([false, true]);
  }
});

test("when such groups were taken apart, each text still masks its own photo", async () => {
  const pairs = [0, 100, 200].flatMap((top) => {
    const text = words("t", "Tea", { top });
    return [text, shape("photo", { clipPath: { ...text, absolutePositioned: true } })];
  });
  open = await openDesign([{ elements: pairs }]);
  const objects = open.canvas.getObjects();
  expect(new Set(objects.map(({ id }) => id)).size).toBe(6);
  open.bridge.selectLayer(objects[2]!.id!);
  open.bridge.nudge(0, 30);
  expect(objects.flatMap(({ clipPath }) => (clipPath ? [clipPath.top] : []))).toEqual([0, 130, 200]);
});
