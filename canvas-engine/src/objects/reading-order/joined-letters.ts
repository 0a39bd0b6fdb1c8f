import type { Direction } from "../../util/reading-order";

/** How far each letter of joined ones reaches, from where the first begins: only the browser's own layout tells. `shown` may hold signs around them. */
export function joinedReaches(letters: string[], shown: string, font: string, direction: Direction): number[] {
  const line = document.createElement("span");
  // On a canvas, a tab is as wide as a space.
  line.textContent = shown.replaceAll("\t", " ");
  line.style.cssText = `all: initial; position: fixed; visibility: hidden; white-space: pre; direction: ${direction}`;
  line.style.font = font;
  document.body.append(line);
  const whole = line.getBoundingClientRect();
  const range = new Range();
  let unit = shown.indexOf(letters.join(""));
  const reaches = letters.map((letter) => {
    range.setStart(line.firstChild!, unit);
    range.setEnd(line.firstChild!, (unit += letter.length));
    const { left, right } = range.getBoundingClientRect();
    return direction === "rtl" ? whole.right - left : right - whole.left;
  });
  line.remove();
  return reaches;
}
