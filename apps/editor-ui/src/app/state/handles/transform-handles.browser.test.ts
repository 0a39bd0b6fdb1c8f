import type { model } from "@wenucraft/canvas-engine";
import { afterEach, beforeEach, describe, expect, test } from "vitest";
import { openDesign, shape, words } from "../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

let open: Open;
beforeEach(async () => {
  const text = words("t", "Happy Birthday", { left: 100, top: 120, width: 200, fontSize: 20, strokeWidth: 0 });
  open = await openDesign([{ elements: [shape("r", { left: 20, top: 20, width: 200, height: 100, angle: 30 }), text, shape("small", { width: 20, height: 20 }), shape("locked", { width: 200, height: 200, locked: true })] }]);
  open.bridge.selectLayer("t");
});
afterEach(() => open.close());

const text = () => open.object("t") as model.Textbox;
const spots = () => open.bridge.transformHandles()!;
const spot = (id: string) => spots().handles.find((handle) => handle.id === id)!;
/** The point that lies so far from a text's middle in the text's own directions. */
const beside = (x: number, y: number) => {
  const { x: left, y: top } = text().getRelativeCenterPoint();
  const turn = (text().angle * Math.PI) / 180;
  const scale = text().scaleX;
  return { x: left + scale * (x * Math.cos(turn) - y * Math.sin(turn)), y: top + scale * (x * Math.sin(turn) + y * Math.cos(turn)) };
};
const turned = () => (text().set({ angle: 90, scaleX: 2, scaleY: 2 }), text().setCoords());

test("a corner's dot turns with its rectangle, and rounds it in one undo step", async () => {
  const { bridge, canvas, object } = open;
  expect(["small", "locked"].map((id) => (bridge.selectLayer(id), bridge.transformHandles()))).toEqual([null, null]);
  bridge.selectLayer("r");
  const corner = (by: number) => ({ x: 20 + by * (Math.cos(Math.PI / 6) - Math.sin(Math.PI / 6)), y: 20 + by * (Math.sin(Math.PI / 6) + Math.cos(Math.PI / 6)) });
  expect(spot("radius").x).toBeCloseTo(corner(16).x);
  const fire = (name: "mouse:down" | "mouse:move" | "mouse:up", by: number) => canvas.fire(name, { absolutePointer: corner(by), pointer: corner(by) } as never);
  fire("mouse:down", 16);
  fire("mouse:up", 16);
  expect(bridge.canUndo()).toBe(false);
  fire("mouse:down", 16);
  fire("mouse:move", 45);
  expect([(object("r") as model.Rect).rx, object("r").left, bridge.canUndo()]).toEqual([45, 20, false]);
  fire("mouse:move", 500);
  fire("mouse:up", 500);
  expect((object("r") as model.Rect).rx).toBe(50);
  await bridge.undo();
  expect([(object("r") as model.Rect).rx, bridge.canUndo()]).toEqual([0, false]);
});

describe("a text's dots go where they are pulled, however the text is turned", () => {
  test("an arc's", () => {
    const { bridge } = open;
    bridge.setCurved(true);
    turned();
    bridge.setCurve({ radius: 200 });
    expect([spot("curve").x, spot("curve").y].map(Math.round)).toEqual([beside(0, -200).x, beside(0, -200).y].map(Math.round));
    expect(bridge.dragTransformHandle("curve", beside(0, 120))).toEqual({ radius: 120, reverse: true });
    expect([spot("curve").x, spot("curve").y].map(Math.round)).toEqual([beside(0, 120).x, beside(0, 120).y].map(Math.round));
  });

  test("letters on a straight line have none", () => {
    open.bridge.setCurved(true);
    open.bridge.setCurve({ effect: "distort" });
    expect(open.bridge.transformHandles()).toBeNull();
  });

  test("a circle's and a wave's", () => {
    const { bridge } = open;
    bridge.setTextPath(true);
    turned();
    expect(Math.hypot(spot("size").x - spots().centre.x, spot("size").y - spots().centre.y)).toBeCloseTo(80);
    expect(bridge.dragTransformHandle("size", beside(0, -60))).toEqual({ radius: 30 });
    bridge.setTextPathShape({ shape: "wave" });
    const width = text().zunStyles!["widthOfTextPath"] as number;
    expect(bridge.dragTransformHandle("length", beside(width * 0.75, 0))).toEqual({ waveWidth: 50 });
    const pulled = beside(0, width / 4);
    expect(bridge.dragTransformHandle("height", pulled)).toEqual({ waveHeight: -25 });
    expect([spot("height").x, spot("height").y].map(Math.round)).toEqual([pulled.x, pulled.y].map(Math.round));
  });

  test("a bent line's: the others stay", () => {
    const { bridge } = open;
    bridge.setTextPath(true);
    bridge.setTextPathShape({ shape: "custom" });
    turned();
    const [start, middle, end] = spots().handles;
    const pulled = { x: middle!.x + 60, y: middle!.y - 10 };
    bridge.dragTransformHandle("a1", pulled);
    const [after, there, last] = spots().handles;
    for (const [a, b] of [[after, start], [last, end], [there, pulled]]) expect(Math.hypot(a!.x - b!.x, a!.y - b!.y)).toBeLessThan(0.01);
    const before = (text().zunStyles!["pathAnchors"] as number[]).map((side) => Math.round(side * 10) / 10 + 0);
    expect(before.slice(2, 4)).toEqual([-5, -30]);
  });
});

test("a dot beyond the board is shown at its edge, and pulls in proportion from there", () => {
  const { bridge } = open;
  bridge.setCurved(true);
  bridge.setCurve({ radius: 250 });
  const { x, y } = text().getCenterPoint();
  const ctx = document.createElement("canvas").getContext("2d")!;
  bridge.drawTransformHandles(ctx, { left: 0, top: 0, right: 400, bottom: 300 });
  expect([bridge.handleAt({ x, y: 12 }), bridge.handleAt({ x, y: y - 250 }), bridge.handleAt({ x, y: 60 })]).toEqual(["curve", "curve", null]);
  bridge.takeHandle({ x, y: 12 });
  bridge.pullHandle({ x, y: 12 + (y - 12) / 2 });
  expect((text() as unknown as { radius: number }).radius).toBe(125);
  // It stays under the pointer.
  expect(bridge.handleAt({ x, y: 12 + (y - 12) / 2 })).toBe("curve");
  bridge.letGoOfHandle();
  expect(bridge.handleAt({ x, y: y - 125 })).toBe("curve");
});
