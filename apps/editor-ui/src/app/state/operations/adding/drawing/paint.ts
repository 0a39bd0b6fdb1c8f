import type { PageObject } from "../../../editing/editing";
import { type AnyGradient, colourOf, gradientOf } from "./gradient";
import { namedIn } from "./references";

/** Null if it can't be seen. */
export type Paint = string | AnyGradient | null;

/** Outlines that lie behind the fill leave letters and fine shapes whole. */
export const paintFirstOf = ({ paintOrder }: CSSStyleDeclaration): "stroke" | "fill" => (paintOrder.startsWith("stroke") ? "stroke" : "fill");

/** What is painted in its fill, then in both, then in its outline: from the bottom. */
export const inPaintOrder = (style: CSSStyleDeclaration, ...layers: PageObject[][]): PageObject[] => (paintFirstOf(style) === "stroke" ? layers.reverse() : layers).flat();

/** What an element is painted with, where its own units are changed by `toPath`; null for a pattern, too. */
export function paintOf(element: SVGGraphicsElement, kind: "fill" | "stroke", toPath: DOMMatrix): Paint {
  const style = getComputedStyle(element);
  const opacity = Number(style[`${kind}Opacity`]);
  const source = namedIn(style[kind], element);
  if (source && /Gradient$/.test(source.localName)) return gradientOf(source as SVGGradientElement, element, opacity, toPath);
  // Behind the name of one that isn't there stands what takes its place.
  const colour = source ? "none" : style[kind].replace(/^url\([^)]*\)\s*/, "") || "none";
  return colour === "none" || opacity === 0 ? null : colourOf(colour, opacity);
}
