/*
 * Describes the text shapes that are made with the bridge's curve settings. They share `family`,
 * which recognises a shape by its effect and switches a text to it. Those from `curvedShape` show
 * the radius as an amount in percent, converted by `amountOf` and `radiusOf`; `DISTORT` has lean
 * and slant instead.
 */
import type { CanvasBridge, CurveSummary, TextStyleSummary } from "../../../state/canvas-bridge";
import type { TransformationDescriptor } from "./descriptor";

const SPACING = { kind: "number", key: "spacing", label: "Letter spacing", min: 0, max: 20 } as const;

/** A shape for which the engine sets each letter by itself. */
export function curvedShape(id: string, label: string, hint: string, effect: string, extra: Partial<TransformationDescriptor> = {}): TransformationDescriptor {
  // `extra` comes first, so it can add `legacy` but can't replace the fields set below it.
  return {
    ...extra,
    ...family(effect),
    id,
    label,
    hint,
    controls: [
      { kind: "number", key: "amount", label: `${label} amount`, unit: "%", min: 1, max: 100 },
      SPACING,
      { kind: "switch", key: "reverse", label: "Upside down" },
    ],
    read({ curved }, key) {
      if (!curved) return 0;
      return key === "spacing" || key === "reverse" ? curved[key] : amountOf(curved);
    },
    // Only the amount needs the present curve, because its radius depends on that curve's `min`
    // and `max`.
    write(bridge, { curved }, key, value, commit) {
      if (key === "spacing") bridge.setCurve({ spacing: Number(value) }, commit);
      else if (key === "reverse") bridge.setCurve({ reverse: Boolean(value) }, commit);
      else if (curved) bridge.setCurve({ radius: radiusOf(Number(value), curved) }, commit);
    },
  };
}

export const DISTORT: TransformationDescriptor = {
  ...family("distort"),
  id: "distort",
  label: "Distort",
  hint: "Lean the text away into perspective",
  controls: [
    { kind: "number", key: "lean", label: "Lean away", unit: "%", min: -100, max: 100 },
    { kind: "number", key: "slant", label: "Slant", unit: "°", min: -60, max: 60 },
    SPACING,
  ],
  read: ({ curved }, key) => (curved ? curved[key === "lean" || key === "slant" ? key : "spacing"] : 0),
  write(bridge, _style, key, value, commit) {
    // Lean and slant are written under other names than they are read by; any other key counts as
    // spacing.
    const name = { lean: "distortLean", slant: "distortSlant" }[key] ?? "spacing";
    bridge.setCurve({ [name]: Number(value) }, commit);
  },
};

/**
 * `DISTORT` calls this while the module loads, which works because function declarations are
 * hoisted.
 */
function family(effect: string) {
  return {
    active: ({ curved }: TextStyleSummary) => Boolean(curved?.on) && curved?.effect === effect,
    enable(bridge: CanvasBridge, { curved }: TextStyleSummary): void {
      // The line is switched off before the curve goes on, both uncommitted; the last call closes
      // the one undo step.
      if (!curved?.on) {
        bridge.setTextPath(false, false);
        bridge.setCurved(true, false);
      }
      bridge.setCurve({ effect });
    },
  };
}

/** 100 is the tightest curve that the text allows, 1 the flattest; an emptied text keeps its curve, which is neither. */
const amountOf = ({ radius, min, max }: CurveSummary) => Math.min(100, Math.max(1, Math.round(100 - ((radius - min) / Math.max(1, max - min)) * 99)));
/**
 * Between 80 and 500, an amount of 40 gives 80 + 60 / 99 × 420, rounded to 335, which `amountOf`
 * turns back into 40.
 */
const radiusOf = (amount: number, { min, max }: CurveSummary) => Math.round(min + ((100 - amount) / 99) * Math.max(1, max - min));
