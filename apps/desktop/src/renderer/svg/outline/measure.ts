/** How the browser lays texts out, so that shapes stand where it draws letters. */
import { type RunStyle, unquoted } from "./run-style";

function fontOf({ italic, weight, size, stack }: RunStyle): string {
  const families = stack.split(",").map(unquoted).filter(Boolean).map((name) => JSON.stringify(name)).join(", ");
  return `${italic ? "italic " : ""}${weight} ${size}px ${families || "serif"}`;
}

let context: CanvasRenderingContext2D | undefined;

export function widthIn(style: RunStyle, text: string, direction: "ltr" | "rtl"): number {
  context ??= document.createElement("canvas").getContext("2d")!;
  context.font = fontOf(style);
  // Marks that join letters count with those that they stand beside.
  context.direction = direction;
  return context.measureText(text).width;
}

/** How far from the left end of the line each part of it begins. Measured alone, digits and brackets beside Arabic letters have other widths. */
export function placesIn(style: RunStyle, text: string, direction: "ltr" | "rtl", parts: { at: number; text: string }[]): number[] {
  const line = document.createElement("span");
  line.dir = direction;
  line.style.cssText = "position: absolute; white-space: pre";
  line.style.font = fontOf(style);
  line.textContent = text;
  document.body.append(line);
  try {
    const { left } = line.getBoundingClientRect();
    const part = document.createRange();
    return parts.map(({ at, text: { length } }) => {
      part.setStart(line.firstChild!, at);
      part.setEnd(line.firstChild!, at + length);
      return part.getBoundingClientRect().left - left;
    });
  } finally {
    line.remove();
  }
}
