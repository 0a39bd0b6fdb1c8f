/*
 * Checks how a text's style is matched to a shape, how amounts and radii convert, and which bridge
 * calls a change of shape makes. The styles are partial objects cast to the full type, holding
 * just what the descriptors read.
 */
import { expect, test, vi } from "vitest";
import type { CanvasBridge, TextStyleSummary } from "../../../state/canvas-bridge";
import { NONE, OFFERED, shapeOf2, TRANSFORMATIONS } from "./transformations";

/**
 * Both summaries are present but switched off, which is what makes the text straight.
 */
const box = { curved: { on: false, effect: "curved", radius: 0, spacing: 5, reverse: false, min: 80, max: 500, lean: 0, slant: 0 }, path: { on: false, shape: "circle" } };
const curved = (effect: string, more = {}) => ({ curved: { ...box.curved, on: true, effect, ...more }, path: null }) as unknown as TextStyleSummary;
const onPath = (shape: string) => ({ curved: null, path: { on: true, shape, radius: 30, side: "right", align: "center" } }) as unknown as TextStyleSummary;
const straight = box as unknown as TextStyleSummary;
const shape = (id: string) => TRANSFORMATIONS.find((one) => one.id === id)!;

// An effect without a descriptor falls back to "none", even though its curve is on.
test.each([
  ["none", straight],
  ["none", curved("unheard of")],
  ["bulge", curved("bulge")],
  ["angle", curved("arc")],
  ["custom", onPath("custom")],
])("knows %s", (id, style) => {
  expect(shapeOf2(style).id).toBe(id);
});

test("an emptied text is as flat as can be, not less", () => {
  // Unclamped, the amount would be 100 − 1469 × 99 = −145331, far below the slider's lowest value
  // of 1.
  expect(shape("arch").read(curved("curved", { min: 0, max: 1, radius: 1470 }), "amount")).toBe(1);
});

test("bulge is known, but not offered", () => {
  expect(OFFERED.map(({ id }) => id)).toEqual(["none", "custom", "distort", "circle", "angle", "arch", "rise", "wave", "flag"]);
});

// In the last row the radii don't differ, so their distance counts as 1: an amount of 1 gives 80 +
// 99 / 99 × 1 = 81. This also keeps the way back from dividing by zero.
test.each([
  [80, 500, 100, 80],
  [80, 500, 1, 500],
  [80, 500, 40, 335],
  [80, 80, 1, 81],
])("between the radii %i and %i, an amount of %i is a radius of %i, and back", (min, max, amount, radius) => {
  const setCurve = vi.fn();
  shape("arch").write({ setCurve } as unknown as CanvasBridge, curved("curved", { min, max }), "amount", amount, false);
  expect(setCurve).toHaveBeenCalledWith({ radius }, false);
  expect(shape("arch").read(curved("curved", { min, max, radius }), "amount")).toBe(amount);
});

// The order matters: the other family goes off before the new one comes on. The calls with a final
// `false` are uncommitted, and just the last call lacks it.
test.each([
  ["arch", onPath("circle"), [["setTextPath", false, false], ["setCurved", true, false], ["setCurve", { effect: "curved" }]]],
  ["flag", curved("curved"), [["setCurve", { effect: "largeToSmallTop" }]]],
  ["wave", curved("curved"), [["setCurved", false, false], ["setTextPath", true, false], ["setTextPathShape", { shape: "wave" }]]],
  ["custom", onPath("wave"), [["setTextPathShape", { shape: "custom" }]]],
])("%s is one undo step, whatever the text was", (id, style, calls) => {
  const made: unknown[] = [];
  // Answers to any method name and records the call, so an extra or misplaced call fails the
  // comparison too.
  const bridge = new Proxy({}, { get: (_target, name) => (...args: unknown[]) => made.push([name, ...args]) });
  shape(id).enable(bridge as CanvasBridge, style);
  expect(made).toEqual(calls);
});

test("a text without the shape's settings reads 0", () => {
  // The wave reads `false` for its side because a missing side isn't "right"; the other two fall
  // back to 0.
  expect([shape("arch").read(onPath("wave"), "amount"), shape("wave").read(straight, "side"), NONE.read(straight, "x")]).toEqual([0, false, 0]);
});
