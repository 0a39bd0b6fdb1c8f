import type { ElementRecord } from "@wenucraft/design-format";
import { expect, test } from "vitest";
import type { CanvasBridge } from "../state/canvas-bridge";
import { difference, openDesign, picture, shape, words } from "../state/testing";
import type { TransformationDescriptor } from "./sections/transformation/descriptor";
import { NONE, OFFERED, shapeOf2 } from "./sections/transformation/transformations";

const lines = (more: Partial<ElementRecord> = {}) => words("it", "Happy Birthday, dear Eleonora", { left: 150, top: 90, width: 100, strokeWidth: 0, ...more });
const box = (more: Partial<ElementRecord> = {}) => shape("it", { left: 150, top: 90, width: 100, height: 60, rx: 20, ry: 20, ...more });
const parts = [shape("part", { left: -50, top: -30, height: 60 }), words("words", "Party", { left: -5, top: -15, width: 50 })];
const bent = (id: string) => (bridge: CanvasBridge) => OFFERED.find((form) => form.id === id)!.enable(bridge, bridge.selection()!.textStyle!);
const outlined = (bridge: CanvasBridge) => (bridge.setStroke({ on: true, width: 4 }), bridge.setShadow({ on: true }));

const elements: Record<string, [element: ElementRecord, prepare?: (bridge: CanvasBridge) => unknown]> = {
  "a centred title as wide as its letters": [lines({ text: "LIMONATA", width: 1, fontSize: 30, textAlign: "center" })],
  "a text in several lines": [lines()],
  "a turned, outlined text": [lines({ textAlign: "right", angle: 10 }), outlined],
  "an arch": [lines(), bent("arch")],
  "a wave": [lines(), bent("wave")],
  "a photo": [picture("it", { left: 150, top: 90, angle: 20 })],
  "an outlined photo with a gradient": [picture("it", { left: 150, top: 90 }), (bridge) => (outlined(bridge), bridge.setGradient({ on: true, opacity: 0.5 }))],
  "a rounded rectangle": [box({ angle: 20 })],
  "an empty frame": [box({ fill: "", stroke: "#112233", strokeWidth: 6 })],
  "a path": [box({ type: "path", path: "M 0 0 L 100 20 L 40 60 Z" })],
  "a line": [box({ type: "line", x1: -50, x2: 50, y1: 0, y2: 0, height: 0, stroke: "#112233", strokeWidth: 6 })],
  "a group": [box({ type: "group", zunElementType: "group", objects: parts })],
  "a drawing": [box({ type: "group", objects: parts.slice(0, 1) })],
};

type Control = [name: string, there: () => unknown, back: () => unknown];

/** A control for each of `others`: it takes that value, then the one that it showed before. What a switch hides while it is off changes along with it. */
function fields<T extends object>(name: string, shown: T | null | undefined, others: Partial<T>, write: (patch: never) => unknown): Control[] {
  if (!shown) return [];
  if ("on" in shown && !shown.on) return [[name, () => write({ ...others, on: true } as never), () => write({ on: false } as never)]];
  const keys = (Object.keys(others) as (keyof T & string)[]).filter((key) => shown[key] !== null);
  return keys.map((key) => [`${name} ${key}`, () => write({ [key]: others[key] } as never), () => write({ [key]: shown[key] } as never)]);
}

const twice = (name: string, press: () => unknown): Control => [name, press, press];

/** Meant so: these move letters along, and "None" leaves a text where its letters are. */
const MOVING = ["radius", "startOffset", "side", "align"];

function bending(bridge: CanvasBridge): Control[] {
  const style = () => bridge.selection()!.textStyle!;
  const own = shapeOf2(style());
  const shown = Object.fromEntries(own.controls.map(({ key }) => [key, own.read(style(), key)]));
  const others = ({ controls }: TransformationDescriptor, left: string[] = []) =>
    Object.fromEntries(controls.filter(({ key }) => !left.includes(key)).map((control) => [control.key, control.kind === "switch" || (control.kind === "number" ? control.max / 2 : control.options[1]!.value)]));
  const write = (form: TransformationDescriptor, patch: typeof shown) => Object.entries(patch).forEach(([key, value]) => form.write(bridge, style(), key, value, true));
  const choose = (form: TransformationDescriptor) => form.enable(bridge, style());
  return [
    ...fields(own.label, shown, others(own), (patch) => write(own, patch)),
    // Forms share their settings, which one that is bent already would keep.
    ...OFFERED.filter((form) => form !== own).map((form): Control => [form.label, () => (choose(form), own === NONE && write(form, others(form, MOVING))), () => choose(own)]),
  ];
}

function controls(bridge: CanvasBridge): Control[] {
  const it = bridge.selection()!;
  const { textStyle, effects, adjustments } = it;
  // A text's height follows from its letters.
  const size = { width: 150, ...(it.text === null && { height: 90 }) };
  return [
    ...fields("element", it, { left: 60, top: 30, angle: 40, opacity: 0.5, fill: "#00aa88", text: "Congratulations" }, (patch) => bridge.apply(patch)),
    ...fields("both sides,", it, size, (patch) => bridge.setSize(patch, true)),
    ...fields("one side,", it, size, (patch) => bridge.setSize(patch, false)),
    twice("flip x", () => bridge.flip("x")),
    twice("flip y", () => bridge.flip("y")),
    ["turn", () => bridge.rotateBy(90), () => bridge.rotateBy(-90)],
    ...fields("text", it, { fontSize: 50 }, (patch) => bridge.applyEach(patch)),
    ...fields("text", textStyle, { textAlign: "center", lineHeight: 2, charSpacing: 300 }, (patch) => bridge.setParagraph(patch)),
    ...fields("text", textStyle, { fontFamily: "monospace" }, ({ fontFamily }: { fontFamily: string }) => bridge.pickFont(fontFamily)),
    ...(textStyle ? [twice("bold", bridge.toggleBold), twice("italic", bridge.toggleItalic), twice("underline", bridge.toggleUnderline), ...bending(bridge)] : []),
    ...fields("letter", it.letters?.[0], { color: "#00aa88" }, ({ color }: { color: string }) => bridge.setLetterColor(0, color)),
    ...(it.svg?.colors.slice(0, 1) ?? []).map((colour): Control => ["shape colour", () => bridge.setShapeColor(colour, "#00aa88"), () => bridge.setShapeColor("#00aa88", colour)]),
    ...fields("corner", it.corners, { radius: 0 }, ({ radius }: { radius: number }) => bridge.setCornerRadius(radius)),
    ...(bridge.transformHandles()?.handles ?? []).map(({ id, x, y }): Control => [`dot ${id}`, () => bridge.dragTransformHandle(id, { x: x + 20, y: y + 30 }, true), () => bridge.dragTransformHandle(id, { x, y }, true)]),
    ...fields("blend", it.blend, { op: "difference" }, ({ op }: { op: "difference" }) => bridge.setBlendMode(op)),
    ...fields("stroke", effects.stroke, { on: false, width: 9, color: "#00aa88" }, (patch) => bridge.setStroke(patch)),
    ...fields("shadow", effects.shadow, { on: false, color: "#00aa88", angle: 90, distance: 20, blur: 9 }, (patch) => bridge.setShadow(patch)),
    // Not "radial": its spread is meant to stay as the angle of the next style.
    ...fields("gradient", effects.gradient, { on: false, start: "#00aa88", end: "#00aa88", angle: 90, style: "linear_3_colors" }, (patch) => bridge.setGradient(patch)),
    ...fields("picture", adjustments, { brightness: 0.5, contrast: 0.5, saturation: -1, hue: 0.5, blur: 0.5, sepia: true }, (patch) => bridge.setAdjustments(patch)),
    ...fields("overlay", adjustments?.tint, { color: "#00aa88", mode: "multiply" }, (tint) => bridge.setAdjustments({ tint })),
    ...fields("cut-out stroke", adjustments?.outline, { color: "#00aa88", width: 5 }, (outline) => bridge.setAdjustments({ outline })),
    ...fields("pattern", it.pattern, {}, ({ on }: { on: boolean }) => bridge.setPattern(on)),
  ];
}

test.each(Object.entries(elements))("%s looks as before once a control is set back", async (_name, [element, prepare]) => {
  const { bridge, canvas, close } = await openDesign([{ elements: [element], background: "#ffffff" }]);
  bridge.selectLayer("it");
  prepare?.(bridge);
  // Panels show whole numbers, so it begins with some.
  const { left, top, width } = bridge.selection()!;
  bridge.setSize({ width }, true);
  bridge.apply({ left, top });
  const changed: string[] = [];
  let before = canvas.toCanvasElement();
  for (const [name] of controls(bridge)) {
    const [, there, back] = controls(bridge).find((control) => control[0] === name)!;
    await there();
    await back();
    const after = canvas.toCanvasElement();
    if (difference(before, after) > 32) changed.push(name);
    before = after;
  }
  expect(changed, "controls that left something behind").toEqual([]);
  await close();
});
