import type { Stretch } from "./stretches";

/** Every key and click asks for the same lines several times. */
const known = new Map<string, number[]>();

/** How far each letter of a stretch reaches, from where the first begins. Where letters join, only the browser's own layout tells. */
export function joinedReaches(stretch: Stretch, font: string): number[] {
  // With its width: that changes when a font arrives.
  const asked = [font, stretch.width, stretch.direction, stretch.letters, stretch.shown].join();
  const found = known.get(asked) ?? laidOut(stretch, font);
  if (known.size > 100) known.clear();
  known.set(asked, found);
  return found;
}

function laidOut({ letters, shown, direction }: Stretch, font: string): number[] {
  const line = document.createElement("span");
  // On a canvas, a tab is as wide as a space.
  line.textContent = shown.replaceAll("\t", " ");
  line.style.cssText = `all: initial; position: fixed; visibility: hidden; white-space: pre; direction: ${direction}`;
  line.style.font = font;
  document.body.append(line);
  const whole = line.getBoundingClientRect();
  const range = new Range();
  // Signs that make its ends join may stand around them.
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
