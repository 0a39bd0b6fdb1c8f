import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { blurred } from "./blurred";
import { cutsOf } from "./cuts";
import { fittingOf } from "./fitting";
import { pictureOf } from "./picture";
import { growthOf } from "./place";
import type { Reading } from "./reading";
import { pathThrough, shapeOf } from "./shape";
import { wordsOf } from "./words";
import { HAIR, within } from "./within";

const CONTAINERS = ["svg", "g", "a", "switch"];

/** What is to be seen of an element, from the bottom. */
export function partsOf(element: SVGGraphicsElement, reading: Reading): PageObject[] {
  const { display, opacity, mixBlendMode } = getComputedStyle(element);
  // Of a `<switch>`, only one child is shown.
  if (display === "none" || !element.checkVisibility()) return [];
  let parts = drawn(element, reading);
  if (parts.length === 0) return [];
  parts = blurred(element, parts, reading);
  for (const outline of [...frameOf(element, reading), ...cutsOf(element, reading)]) parts = within(outline, parts);
  if (parts.length === 0 || reading.isClip || (opacity === "1" && mixBlendMode === "normal")) return parts;
  const whole = parts.length === 1 ? parts[0]! : new model.Group(parts);
  whole.set({ opacity: whole.opacity * Number(opacity), globalCompositeOperation: mixBlendMode === "normal" ? "source-over" : mixBlendMode });
  return [whole];
}

/** A drawing within the drawing ends at its own frame: formulas stretch their braces and bars beyond it. */
function frameOf(element: SVGGraphicsElement, reading: Reading): PageObject[] {
  if (element.localName !== "svg" || !element.ownerSVGElement || ["visible", "auto"].includes(getComputedStyle(element).overflow)) return [];
  const inner = element as SVGSVGElement;
  const box = { width: inner.width.baseVal.value, height: inner.height.baseVal.value };
  const own = inner.viewBox.baseVal;
  const { left, top, width, height } = own.width > 0 && own.height > 0 ? fittingOf(inner, box, own) : { left: 0, top: 0, ...box };
  const [x, y] = [own.x - left, own.y - top];
  const drawn = inner.getBBox();
  const beyond = Math.max(x - drawn.x, y - drawn.y, drawn.x + drawn.width - x - width, drawn.y + drawn.height - y - height);
  const place = reading.place(inner);
  // A turned frame would cut icons that end within it, too, and cutting machines refuse what is cut.
  return beyond * growthOf(place) < HAIR ? [] : [pathThrough(`M${x} ${y}h${width}v${height}h${-width}Z`, place, {})];
}

function drawn(element: SVGGraphicsElement, reading: Reading): PageObject[] {
  if (CONTAINERS.includes(element.localName)) return partsIn(element, reading);
  if (getComputedStyle(element).visibility !== "visible" || !growthOf(reading.place(element))) return [];
  if (element.localName === "foreignObject") reading.missing.add("HTML texts");
  if (element.localName === "text") return wordsOf(element as SVGTextElement, reading);
  return element.localName === "image" ? pictureOf(element as SVGImageElement, reading) : shapeOf(element, reading);
}

export const partsIn = (container: Element, reading: Reading): PageObject[] =>
  [...container.children].flatMap((child) => ("getScreenCTM" in child ? partsOf(child as SVGGraphicsElement, reading) : []));
