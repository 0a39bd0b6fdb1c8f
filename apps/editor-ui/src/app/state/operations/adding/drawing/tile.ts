import { fittingOf } from "./fitting";
import { boxOf, cornersOf, growthOf, isOfBox } from "./place";
import { namedIn, withInherited } from "./references";

/** What a pattern repeats. */
export interface Tile {
  content: SVGPatternElement;
  /** Where shares of the first tile lie among the painted element's units. */
  frame: DOMMatrix;
  /** Leads there from the content's units. */
  toFrame: DOMMatrix;
}

/** Of the pattern that an element's fill or stroke names. */
export function tileOf(element: SVGGraphicsElement, kind: "fill" | "stroke"): Tile | null {
  const source = namedIn(getComputedStyle(element)[kind], element);
  if (source?.localName !== "pattern") return null;
  const { saying, holding, length } = withInherited(source as SVGPatternElement);
  const content = holding("*");
  if (!content) return null;
  const box = boxOf(element);
  const isShare = isOfBox(saying("patternUnits").patternUnits);
  const [x, y, width, height] = ["x", "y", "width", "height"].map((name) => length(name, isShare)) as [number, number, number, number];
  const first = (isShare ? box : new DOMMatrix()).translate(x, y).scale(width, height);
  const toFrame = new DOMMatrix().scale(1 / first.a, 1 / first.d);
  const seen = saying("viewBox").viewBox.baseVal;
  if (seen.width) {
    const { scaleX, scaleY, left, top } = fittingOf(saying("preserveAspectRatio"), { width: first.a, height: first.d }, seen);
    toFrame.scaleSelf(scaleX, scaleY).translateSelf(left - seen.x, top - seen.y);
  } else if (isOfBox(saying("patternContentUnits").patternContentUnits)) {
    toFrame.scaleSelf(box.a, box.d);
  }
  const frame = turnOf(saying("patternTransform")).multiply(first);
  // To the browser, what lies in a pattern is turned with it already.
  return growthOf(frame) ? { content, frame, toFrame: toFrame.multiply(turnOf(content).inverse()) } : null;
}

const turnOf = ({ patternTransform }: SVGPatternElement) => DOMMatrix.fromMatrix(patternTransform.baseVal.consolidate()?.matrix);

/** The columns and rows of tiles that reach an element's box. */
export function tilesOn(element: SVGGraphicsElement, { frame }: Tile): { columns: Range; rows: Range; count: number } {
  const corners = cornersOf(frame.inverse().multiply(boxOf(element)));
  const [columns, rows] = [rangeOf(corners.map(({ x }) => x)), rangeOf(corners.map(({ y }) => y))];
  return { columns, rows, count: columns.length * rows.length };
}

type Range = ReturnType<typeof rangeOf>;

function rangeOf(places: number[]) {
  const first = Math.floor(Math.min(...places) + 1e-3);
  return { first, length: Math.ceil(Math.max(...places) - 1e-3) - first };
}
