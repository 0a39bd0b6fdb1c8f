/*
 * Describes the text shapes whose letters follow a line. `pathShape` puts a shape's own sliders
 * before the controls that all of them share, and reads and writes each setting under its
 * control's key. Only `side` is translated, between a switch and "left" or "right".
 */
import type { TextPathSummary } from "../../../state/canvas-bridge";
import type { NumberControl, TransformationControl, TransformationDescriptor } from "./descriptor";

export const SITS: TransformationControl = {
  kind: "choice",
  key: "align",
  label: "Sits",
  options: [
    { value: "center", label: "Centred on the line" },
    { value: "baseline", label: "On the line" },
    { value: "ascender", label: "Hanging below" },
    { value: "descender", label: "Above the line" },
  ],
};

/** A shape whose letters run along a line. `own` are the controls of that line. */
export function pathShape(id: string, label: string, hint: string, shape: TextPathSummary["shape"], ...own: Omit<NumberControl, "kind">[]): TransformationDescriptor {
  return {
    id,
    label,
    hint,
    controls: [
      ...own.map((control) => ({ kind: "number" as const, ...control })),
      { kind: "number", key: "startOffset", label: "Start position", unit: "px", min: -300, max: 300 },
      { kind: "switch", key: "side", label: "Letters the other way round" },
      SITS,
    ],
    active: ({ path }) => Boolean(path?.on) && path?.shape === shape,
    read({ path }, key) {
      if (!path) return 0;
      // "right" is the switched-on state. A setting that the path doesn't have reads as 0.
      return key === "side" ? path.side === "right" : ((path[key as keyof TextPathSummary] as number | string | undefined) ?? 0);
    },
    write(bridge, _style, key, value, commit) {
      // `align` stays a text, since `Number("center")` would be NaN; the other keys become
      // numbers.
      if (key === "side") bridge.setTextPathShape({ side: value ? "right" : "left" }, commit);
      else bridge.setTextPathShape({ [key]: key === "align" ? value : Number(value) }, commit);
    },
    enable(bridge, { path }) {
      // A curve is switched off before the line goes on, without a commit. A text already on a
      // line only changes its shape.
      if (!path?.on) {
        bridge.setCurved(false, false);
        bridge.setTextPath(true, false);
      }
      bridge.setTextPathShape({ shape });
    },
  };
}
