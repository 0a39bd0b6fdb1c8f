import { isPicture } from "@wenucraft/canvas-engine";
import type { Editing, PageObject } from "../../../editing/editing";
import { writeZun } from "../../../editing/element-styles";
import { type GradientSummary, readEffects } from "./summary";

/** The spread of a circle that was a line before. */
const SPREAD = 90;

export const gradient = (editing: Editing) => ({
  setGradient(patch: Partial<GradientSummary>, commit = true): void {
    const object = editing.active();
    if (object && readEffects(object).gradient) editing.change([object], () => writeGradient(object, patch), commit);
  },
});

export function writeGradient(object: PageObject, patch: Partial<GradientSummary>): void {
  const before = readEffects(object).gradient!;
  const becomesRound = patch.style === "radial" && before.style !== "radial";
  const next = { ...before, ...patch, ...(becomesRound && patch.angle === undefined && { angle: SPREAD }) };
  const { on, style, start, middle, end, angle, opacity } = next;
  const isOther = [patch.style, patch.start, patch.middle, patch.end].some((value) => value !== undefined);
  writeZun(object, {
    gradientChecked: on,
    gradientStyle: style,
    gradientStartColor: start,
    gradientMiddleColor: middle,
    gradientEndColor: end,
    gradientAngle: angle,
    // A list of colours from elsewhere would hide what was chosen here.
    ...(isOther && { gradientStops: undefined }),
  });
  if (isPicture(object)) {
    writeZun(object, { gradientOpacity: opacity ?? 1 });
    object.set({ dirty: true });
  } else if (on) {
    if (typeof object.fill === "string") writeZun(object, { zunFillBefore: object.fill });
    object.zunUpdateGradient();
  } else if (before.on) {
    object.set({ fill: object.zunStyles?.zunFillBefore ?? "#000000" });
  }
}
