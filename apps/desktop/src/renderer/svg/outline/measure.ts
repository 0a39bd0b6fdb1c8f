/** How the browser lays texts out, so that shapes stand where it draws letters. */
import { type RunStyle, unquoted } from "./run-style";

function fontOf({ italic, weight, size, stack }: RunStyle): string {
  const families = stack.split(",").map(unquoted).filter(Boolean).map((name) => JSON.stringify(name)).join(", ");
  return `${italic ? "italic " : ""}${weight} ${size}px ${families || "serif"}`;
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
