import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { maskOf } from "./mask";
import { groundOf, type Reading, partsOn } from "./reading";
import { namedIn } from "./references";

/** The outlines that cut an element: its clip path and its mask. */
export function cutsOf(element: SVGGraphicsElement, reading: Reading): PageObject[] {
  const { clipPath, mask } = getComputedStyle(element);
  return [clipPath, mask].flatMap((style) => {
    const source = namedIn(style, element);
    if (source?.localName === "mask") return [maskOf(source as SVGMaskElement, element, reading)];
    return source?.localName === "clipPath" ? [clipOf(source as SVGClipPathElement, element, reading)] : [];
  });
}

function clipOf(source: SVGClipPathElement, element: SVGGraphicsElement, reading: Reading): PageObject {
  const parts = partsOn(element, source, groundOf(element, source.clipPathUnits), { ...reading, isClip: true });
  return parts.length === 1 ? parts[0]! : new model.Group(parts);
}
