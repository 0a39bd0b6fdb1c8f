import type { AdjustmentsSummary } from "../../../state/canvas-bridge";

export type ToneKey = "brightness" | "contrast" | "saturation" | "hue" | "blur";

/** `scale` turns a filter's value into the number that people see. */
export const TONES: readonly { key: ToneKey; label: string; min: number; max: number; scale: number; unit?: string }[] = [
  { key: "brightness", label: "Brightness", min: -100, max: 100, scale: 100 },
  { key: "contrast", label: "Contrast", min: -100, max: 100, scale: 100 },
  { key: "saturation", label: "Saturation", min: -100, max: 100, scale: 100 },
  { key: "hue", label: "Hue", min: -180, max: 180, scale: 180, unit: "°" },
  { key: "blur", label: "Blur", min: 0, max: 100, scale: 100 },
];

const mode = (value: string, label = value[0]!.toUpperCase() + value.slice(1)) => ({ value, label });

export const OVERLAY_MODES = [
  { label: "Normal", modes: [mode("tint")] },
  { label: "Darken", modes: [mode("darken"), mode("multiply")] },
  { label: "Lighten", modes: [mode("lighten"), mode("screen"), mode("add")] },
  { label: "Contrast", modes: [mode("overlay")] },
  { label: "Difference", modes: [mode("diff", "Difference"), mode("exclusion"), mode("subtract")] },
];

/** What is switched on, by its names on the panel. */
export const adjustmentNames = (adjustments: AdjustmentsSummary): (string | false)[] => [
  ...TONES.map(({ key, label }) => adjustments[key] !== 0 && label),
  adjustments.sepia && "Sepia",
  adjustments.tint.on && "Overlay",
  adjustments.outline.on && "Cut-out stroke",
  adjustments.blend.on && "Blend",
];
