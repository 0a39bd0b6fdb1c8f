import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";

/** Where an element's own units lie in the frame that it is laid out in. */
export function onScreen(element: Element): DOMMatrix {
  if ("getScreenCTM" in element) return DOMMatrix.fromMatrix((element as SVGGraphicsElement).getScreenCTM() ?? undefined);
  return element.parentElement ? onScreen(element.parentElement) : new DOMMatrix();
}

/** Where shares of an element's box lie. The words of a text share the whole text's. */
export function boxOf(element: SVGGraphicsElement): DOMMatrix {
  const { x, y, width, height } = (element.closest<SVGTextElement>("text") ?? element).getBBox();
  return new DOMMatrix([width, 0, 0, height, x, y]);
}

/** Of a box whose shares lie there. */
export const cornersOf = (box: DOMMatrix): DOMPoint[] => [[0, 0], [1, 0], [0, 1], [1, 1]].map(([x, y]) => box.transformPoint({ x, y }));

export const isOfBox = ({ baseVal }: SVGAnimatedEnumeration): boolean => baseVal === SVGUnitTypes.SVG_UNIT_TYPE_OBJECTBOUNDINGBOX;

/** How many times as large things get. */
export const growthOf = ({ a, b, c, d }: DOMMatrix): number => Math.sqrt(Math.abs(a * d - b * c));

/** Whether they keep their proportions. */
export function isEven(matrix: DOMMatrix): boolean {
  const { a, b, c, d } = matrix;
  return Math.abs(a * a + b * b - c * c - d * d) + Math.abs(a * c + b * d) < 1e-3 * growthOf(matrix) ** 2;
}

export const numbersOf = ({ a, b, c, d, e, f }: DOMMatrix): [number, number, number, number, number, number] => [a, b, c, d, e, f];

/** Lays a part around the matrix's origin. */
export function placeBy(part: PageObject, matrix: DOMMatrix): void {
  model.util.applyTransformToObject(part, numbersOf(matrix));
  part.setCoords();
}
