import type { PageObject } from "../../../editing/editing";
import { boxOf, isOfBox } from "./place";
import { type Reading, partsOn } from "./reading";
import { namedIn, withInherited } from "./references";

/** The tiles of the pattern that fills an element, as far as they reach it. */
export function tilesOn(element: SVGGraphicsElement, reading: Reading): PageObject[] {
  const source = namedIn(getComputedStyle(element).fill, element);
  if (source?.localName !== "pattern") return [];
  const { saying, holding, length } = withInherited(source as SVGPatternElement);
  const content = holding("*");
  if (!content) return [];
  const box = boxOf(element);
  const turn = turnOf(saying("patternTransform"));
  const isShare = isOfBox(saying("patternUnits").patternUnits);
  const [x, y, width, height] = ["x", "y", "width", "height"].map((name) => length(name, isShare)) as [number, number, number, number];
  const first = new DOMMatrix(isShare ? [box.a, 0, 0, box.d, box.e, box.f] : undefined).multiply(new DOMMatrix([width, 0, 0, height, x, y]));

  const inTiles = turn.multiply(first).inverse().multiply(box);
  const corners = [[0, 0], [1, 0], [0, 1], [1, 1]].map(([across, down]) => inTiles.transformPoint({ x: across, y: down }));
  const columns = rangeOf(corners.map((corner) => corner.x));
  const rows = rangeOf(corners.map((corner) => corner.y));
  const count = columns.length * rows.length;
  if (!(count <= reading.left.tiles)) return [];
  reading.left.tiles -= count;
  const scale = isOfBox(saying("patternContentUnits").patternContentUnits) ? [box.a, box.d] : [1, 1];
  // To the browser, what lies in a pattern is turned with it already.
  const turnBack = turnOf(content).inverse();
  const tileAt = (column: number, row: number) => turn.translate(first.e + column * first.a, first.f + row * first.d).scale(...scale).multiply(turnBack);
  const places = Array.from({ length: count }, (_, at) => tileAt(columns.first + (at % columns.length), rows.first + Math.floor(at / columns.length)));
  return places.flatMap((place) => partsOn(element, content, place, reading));
}

const turnOf = ({ patternTransform }: SVGPatternElement) => DOMMatrix.fromMatrix(patternTransform.baseVal.consolidate()?.matrix);

function rangeOf(places: number[]) {
  const first = Math.floor(Math.min(...places) + 1e-3);
  return { first, length: Math.ceil(Math.max(...places) - 1e-3) - first };
}
