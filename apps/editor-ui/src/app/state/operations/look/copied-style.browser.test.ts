import type { model } from "@wenucraft/canvas-engine";
import { afterEach, beforeEach, expect, test } from "vitest";
import { openDesign, shape, words } from "../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

let open: Open;
beforeEach(async () => {
  const source = words("a", "Party", {
    fill: "#ff0000", fontSize: 30, fontWeight: "bold", textAlign: "right", opacity: 0.5, globalCompositeOperation: "multiply",
    zunStyles: {
      strokeChecked: true, strokeColor: "#0000ff", strokeValue: 3, strokeLayers: [{ color: "#00ff00", width: 8, enabled: false }, { color: "#111111", width: 12 }],
      shadowChecked: true, shadowLayers: [{ x: 4, y: 4 }, { x: 8, y: 8 }],
    },
  });
  const gradient = { gradientChecked: true };
  const styled = words("b", "Other words", { styles: { 0: { 0: { fill: "#00ff00", fontFamily: "Arial" } } }, zunStyles: gradient });
  const plain = shape("r", { zunStyles: { shadowChecked: true } });
  open = await openDesign([{ elements: [source, styled, plain, { ...shape("line"), type: "line" }] }]);
});
afterEach(() => open.close());

const take = (from: string, to: string) => {
  open.bridge.selectLayer(from);
  expect(open.bridge.copyStyle()).toBe(true);
  open.bridge.selectLayer(to);
  return open.bridge.pasteStyle();
};

test("one text takes another's whole look, its words stay, and one undo takes it back", async () => {
  const { bridge, object } = open;
  const before = JSON.stringify(object("b"));
  expect(take("a", "b")).toEqual({ applied: ["opacity", "colour", "font", "blend mode", "3 strokes", "3 shadows"], skipped: [] });
  expect(object("b")).toMatchObject({ text: "Other words", fill: "#ff0000", fontSize: 30, fontWeight: "bold", textAlign: "right", opacity: 0.5, globalCompositeOperation: "multiply", strokeWidth: 3 });
  expect((object("b") as model.Textbox).styles).toEqual({});
  expect(bridge.selection()!.effects.strokes.map(({ enabled }) => enabled)).toEqual([true, false, true]);
  await bridge.undo();
  expect([JSON.stringify(object("b")), bridge.canUndo()]).toEqual([before, false]);
});

test("a picture takes another's adjustments and keeps what is blended into it", async () => {
  const { bridge, object, store, draw } = open;
  const src = document.createElement("canvas").toDataURL();
  const photo = (id: string) => shape(id, { type: "image", src, filters: [], zunElementType: "image" });
  store.addPage();
  store.replaceCurrentPage({ elements: [photo("p"), photo("q")], background: null, backgroundImage: null });
  await draw();
  bridge.selectLayer("q");
  await bridge.setBlendImage({ url: src, name: "Paper", mime: "image/png" });
  bridge.selectLayer("p");
  bridge.setAdjustments({ brightness: 0.2, tint: { on: true, mode: "screen" } });
  expect(take("p", "q")!.applied).toContain("adjustments");
  expect((object("q") as model.FabricImage).filters.map(({ type }) => type)).toEqual(["Brightness", "BlendImage", "BlendColor"]);
});

test("what an element can't have is left out, and what the style lacks goes", () => {
  const { bridge, object } = open;
  expect(take("a", "line")).toEqual({ applied: ["opacity", "blend mode", "3 shadows"], skipped: ["colour", "font", "stroke"] });
  take("b", "r");
  expect(object("r").shadow).toBeNull();
  expect(bridge.selection()!.effects.gradient!.on).toBe(true);
  bridge.selectAll();
  expect([bridge.copyStyle(), bridge.pasteStyle()]).toEqual([false, null]);
  expect(bridge.styleClipboard()!.gradient).toBeDefined();
});
