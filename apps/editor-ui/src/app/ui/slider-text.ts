import { angleWithin } from "./angle";

/** A slider's value as its box shows it: in the units shown, rounded, halves upward. */
export function shownValue(value: number, scale: number, decimals: number): string {
  const power = 10 ** Math.max(0, decimals);
  return String(Math.round(value * scale * power) / power);
}

/** What was typed into the box, in model units and within the bounds; null when it is no number. A decimal comma counts as a point, and a full turn goes round. */
export function typedValue(text: string, scale: number, min: number, max: number, unit = ""): number | null {
  const typed = text.trim().replace(",", ".");
  const number = typed === "" ? Number.NaN : Number(typed);
  if (!Number.isFinite(number)) return null;
  const value = number / scale;
  return unit === "°" && max - min === 360 ? angleWithin(min, max, value) : Math.min(max, Math.max(min, value));
}
