import { expect, test } from "vitest";
import type { SelectionSummary } from "../state/canvas-bridge";
import { blendSummary } from "./sections/blend/summary";
import { effectsSummary } from "./sections/effects/summary";
import { maskSummary } from "./sections/mask/summary";
import { severalSummary, textSummary } from "./sections/element/summaries";

const type = { fontFamily: "Georgia", bold: true, italic: false, underline: false };
const text = {
  textStyle: type, fontSize: 24, angle: 30, width: 200, height: 99.6, opacity: 0.5, flipX: false, flipY: true,
  blend: { op: "lighter", download: "destination-out" }, mixed: [] as string[],
} as unknown as SelectionSummary;
const name = (stack: string) => stack;

test("a folded section says what is switched on inside it", () => {
  expect(textSummary(text, name)).toBe("Georgia · 24 · Bold");
  expect(blendSummary(text)).toBe("50% opacity · Add (linear dodge) · cut out in download");
  const effects = { strokes: [{ enabled: false }, { enabled: true }], shadows: [{ enabled: false }], gradient: { on: true } };
  expect(effectsSummary({ effects } as unknown as SelectionSummary)).toBe("Stroke · Gradient");
});

test.each([
  [[], "All the same · Georgia"],
  [["fill"], "Several colours · Georgia"],
  [["fill", "fontFamily"], "Several colours · Several fonts"],
])("several elements that differ in %j read %s", (mixed, said) => {
  expect(severalSummary({ ...text, mixed }, name)).toBe(said);
});

const holder = { id: "a", name: "Photo" };
test.each([
  [{ role: "mask", filled: holder, inverted: true }, "Filled with Photo · inverted"],
  [{ role: "mask", filled: null, inverted: true }, ""],
  [{ role: "image", clippedTo: holder }, "Clipped to Photo"],
  [{ role: "image", clippedTo: null }, ""],
])("a folded mask of %j reads “%s”", (mask, said) => {
  expect(maskSummary({ mask } as unknown as SelectionSummary)).toBe(said);
});
