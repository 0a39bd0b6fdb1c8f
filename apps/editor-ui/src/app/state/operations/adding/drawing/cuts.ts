import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { maskOf } from "./mask";
import { groundOf, type Reading, partsOn } from "./reading";
import { namedIn } from "./references";
import { within } from "./within";

/** The outlines that cut an element: its clip path and its mask. */
export function cutsOf(element: SVGGraphicsElement, reading: Reading, holder: Element = element): PageObject[] {
  const { clipPath, mask } = getComputedStyle(holder);
  return [clipPath, mask].flatMap((style) => {
    const source = namedIn(style, element);
    if (source?.localName === "mask") return [maskOf(source as SVGMaskElement, element, reading)];
    return source?.localName === "clipPath" ? [clipOf(source as SVGClipPathElement, element, reading)] : [];
  });
}

function clipOf(source: SVGClipPathElement, element: SVGGraphicsElement, reading: Reading): PageObject {
  let parts = partsOn(element, source, groundOf(element, source.clipPathUnits), { ...reading, isClip: true });
  // It may be cut itself. One that holds itself has no parts.
  if (parts.length > 0) for (const outline of cutsOf(element, { ...reading, open: [...reading.open, source] }, source)) parts = within(outline, parts);
  return parts.length === 1 ? parts[0]! : new model.Group(parts);
}
