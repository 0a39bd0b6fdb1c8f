import { canvasOf, model } from "@wenucraft/canvas-engine";
import { afterEach, beforeEach, expect, test } from "vitest";
import { openDesign, shape, words } from "../../../testing";

type Open = Awaited<ReturnType<typeof openDesign>>;

const dot = (() => {
  const [canvas, ctx] = canvasOf(10, 10);
  ctx.fillStyle = "#00ff00";
  ctx.fillRect(0, 0, 10, 10);
  return canvas.toDataURL();
})();
const picture = { ...shape("photo", { left: 150, top: 100, width: 10, height: 10, scaleX: 5, scaleY: 5 }), type: "image", src: dot, zunElementType: "image" };

let open: Open;
beforeEach(async () => {
  const group = { ...shape("group"), type: "group", zunElementType: "group", objects: [shape("x")] } as never;
  open = await openDesign([{ elements: [words("t", "Party", { fill: "#ff0000", strokeWidth: 0 }), picture, shape("r"), { ...shape("line"), type: "line", stroke: "#ff0000" }, group] }, { elements: [] }]);
  open.bridge.selectLayer("t");
});
afterEach(() => open.close());

const object = (id = "t") => open.object(id);
const effects = () => open.bridge.selection()!.effects;
const widths = () => effects().strokes.map(({ width }) => width);

test("strokes stack up behind the first, and nothing moves aside for them", async () => {
  const { bridge } = open;
  const middle = object().getCenterPoint();
  bridge.setStroke({ on: true });
  expect(object()).toMatchObject({ stroke: "#000000", strokeWidth: 2, paintFirst: "stroke", strokeLineJoin: "round" });
  bridge.addStroke();
  bridge.addStroke();
  expect([widths(), effects().strokes.map(({ color }) => color)]).toEqual([[2, 6, 10], ["#000000", "#ffffff", "#ffffff"]]);
  bridge.setStroke({ width: 40 }, false);
  expect(object().getCenterPoint().distanceFrom(middle)).toBeLessThan(0.01);
  bridge.moveStroke(1, -1);
  expect([object().strokeWidth, object().stroke, widths()]).toEqual([6, "#ffffff", [6, 40, 10]]);
  bridge.moveStroke(2, 1);
  bridge.removeStroke(1);
  bridge.setStrokeAt(1, { enabled: false });
  bridge.setStrokeAt(0, { opacity: 0.5 });
  expect([widths(), effects().strokes[1]!.enabled, object().stroke]).toEqual([[6, 10], false, "rgba(255, 255, 255, 0.5)"]);
  bridge.removeStroke(1);
  bridge.removeStroke(0);
  expect([effects().stroke!.on, object().stroke]).toEqual([false, null]);
});

test("shadows stack up likewise, on lines too; the first is kept by angle and distance", () => {
  const { bridge } = open;
  bridge.selectLayer("line");
  expect(effects()).toMatchObject({ stroke: null, gradient: null });
  bridge.setShadow({ on: true });
  bridge.addShadow();
  bridge.addShadow();
  expect(effects().shadows.map(({ x, y }) => [x, y])).toEqual([[10, 0], [10, 10], [14, 14]]);
  bridge.setShadowAt(0, { x: 100, y: 1, opacity: 0.25 });
  expect(effects().shadows[0]).toMatchObject({ x: 100, y: 2 });
  expect(object("line").shadow).toMatchObject({ color: "rgba(0, 0, 0, 0.25)", offsetX: 100 });
  bridge.selectLayer("r");
  bridge.addShadow();
  expect([effects().shadow.on, effects().shadows]).toMatchObject([true, [{ x: 6, y: 6 }]]);
  bridge.selectLayer("group");
  expect(effects()).toMatchObject({ stroke: null, gradient: null, shadow: { on: false } });
});

test("of an element that has further shadows only, the first is one that is switched off", () => {
  open.bridge.selectLayer("r");
  object("r").zunStyles = { shadowLayers: [{ color: "#ff0000", x: 5, y: 5 }] };
  open.bridge.setShadowAt(1, { blur: 3 });
  expect([effects().shadows, object("r").shadow]).toMatchObject([[{ enabled: false }, { x: 5, blur: 3, enabled: true }], null]);
});

test("a picture has its outline along its edge, with room around it", () => {
  const { bridge } = open;
  bridge.selectLayer("photo");
  const middle = object("photo").getCenterPoint();
  bridge.setStroke({ on: true, width: 10 });
  expect(object("photo").stroke).toBeNull();
  expect(object("photo").getBoundingRect()).toMatchObject({ width: 60, height: 60 });
  expect(object("photo").getCenterPoint().distanceFrom(middle)).toBeLessThan(0.01);
  // Each of its pixels is five of the page's.
  bridge.addStroke();
  const { strokeValue, strokeLayers } = object("photo").zunStyles!;
  expect([strokeValue, strokeLayers, widths()]).toMatchObject([2, [{ width: 2.8 }], [10, 14]]);
  // The outline grows with the picture, and so does its room.
  object("photo").scale(10);
  expect(object("photo").getBoundingRect().width).toBe(120);
});

test("a repeated picture has the outline that it had alone, as wide as its number says", async () => {
  const { bridge } = open;
  bridge.selectLayer("photo");
  bridge.setStroke({ on: true, width: 10 });
  await bridge.setPattern(true);
  expect(widths()).toEqual([10]);
  bridge.setStroke({ width: 20 });
  expect(object("photo").stroke).toBeNull();
  await bridge.setPattern(false);
  expect([widths(), object("photo").getBoundingRect().width]).toEqual([[20], 70]);
});

test("a gradient gives back the colour that was there, and a colour takes its place", () => {
  const { bridge } = open;
  bridge.setGradient({ on: true });
  expect(object().fill).toBeInstanceOf(model.Gradient);
  bridge.setGradient({ style: "radial" });
  expect(effects().gradient).toMatchObject({ angle: 90, opacity: null });
  bridge.setGradient({ on: false });
  expect(object().fill).toBe("#ff0000");
  bridge.setGradient({ on: true });
  bridge.apply({ fill: "#0000ff" });
  expect([object().fill, effects().gradient!.on]).toEqual(["#0000ff", false]);
  bridge.selectLayer("photo");
  bridge.setGradient({ on: true, opacity: 0.5 });
  expect([effects().gradient!.opacity, object("photo").zunStyles!.gradientOpacity]).toEqual([0.5, 0.5]);
  bridge.selectLayer("r");
  bridge.apply({ fill: "" });
  bridge.setGradient({ on: true });
  bridge.setGradient({ on: false });
  expect(object("r").fill, "a frame stays empty").toBe("");
});

test("a picture that paints a stroke stays while others change, and one that comes late goes to its own element", async () => {
  const { bridge, store, draw } = open;
  const late = bridge.setStrokePattern(dot);
  bridge.selectLayer("r");
  await late;
  expect([object().stroke instanceof model.Pattern, object("r").stroke]).toEqual([true, null]);
  bridge.selectLayer("t");
  expect(effects().stroke).toMatchObject({ on: true, width: 4, pattern: dot });
  bridge.setStroke({ width: 6 });
  bridge.addStroke();
  bridge.setStrokeAt(1, { color: "#123456" });
  expect([effects().stroke!.pattern, widths()]).toEqual([dot, [6, 10]]);
  await bridge.setStrokePattern();
  expect(object().stroke).toBe("#000000");

  const lost = bridge.setStrokePattern("data:image/png,broken");
  await lost;
  const leaving = bridge.setStrokePattern(dot);
  store.goToPage(1);
  await Promise.all([leaving, draw()]);
  expect(open.canvas.getObjects()).toEqual([]);
});
