import { fade, model } from "@wenucraft/canvas-engine";
import { hex } from "../../../../ui/colour";
import { boxOf, growthOf, isEven, isOfBox, numbersOf } from "./place";
import { withInherited } from "./references";
import { repeated } from "./repeated";

export type AnyGradient = model.Gradient<"linear" | "radial">;

/** A gradient as it lies on an element whose own units are changed by `toPath`. */
export function gradientOf(source: SVGGradientElement, element: SVGGraphicsElement, opacity: number, toPath: DOMMatrix): AnyGradient | string | null {
  const { says, saying, holding, length } = withInherited(source);
  const colorStops = stopsOf(holding("stop"), opacity);
  if (colorStops.length < 2) return colorStops[0]?.color ?? null;
  const isShare = isOfBox(saying("gradientUnits").gradientUnits);
  const point = (x: string, y: string) => new DOMPoint(length(x, isShare), length(y, isShare));
  const own = saying("gradientTransform").gradientTransform.baseVal.consolidate()?.matrix;
  const toElement = new DOMMatrix(isShare ? numbersOf(boxOf(element)) : undefined).multiply(DOMMatrix.fromMatrix(own));
  const once = source.localName === "linearGradient"
    ? { start: point("x1", "y1"), end: point("x2", "y2"), radius: 0, colorStops }
    : { start: point(says("fx") ? "fx" : "cx", says("fy") ? "fy" : "cy"), end: point("cx", "cy"), radius: length("r", isShare), colorStops };
  const { start, end, radius, ...colours } = repeated(once, saying("spreadMethod").spreadMethod.baseVal, toElement.inverse().multiply(boxOf(element)));

  const matrix = toPath.multiply(toElement);
  if (source.localName === "linearGradient") return new model.Gradient({ type: "linear", ...colours, coords: lineAfter(matrix, start, end) });
  const circles = (from: Point, to: Point, r2: number) => ({ x1: from.x, y1: from.y, r1: 0, x2: to.x, y2: to.y, r2 });
  return isEven(matrix)
    ? new model.Gradient({ type: "radial", ...colours, coords: circles(matrix.transformPoint(start), matrix.transformPoint(end), radius * growthOf(matrix)) })
    : new model.Gradient({ type: "radial", ...colours, coords: circles(start, end, radius), gradientTransform: numbersOf(matrix) });
}

function stopsOf(holder: SVGGradientElement | undefined, opacity: number) {
  let reached = 0;
  return [...(holder?.querySelectorAll("stop") ?? [])].map((stop) => {
    const { stopColor, stopOpacity } = getComputedStyle(stop);
    reached = Math.min(1, Math.max(reached, stop.offset.baseVal));
    return { offset: reached, color: colourOf(stopColor, Number(stopOpacity) * opacity) };
  });
}

/** As designs keep colours. */
export const colourOf = (colour: string, opacity: number): string => fade((colour.startsWith("rgb(") && hex(colour)) || colour, opacity);

interface Point {
  x: number;
  y: number;
}

/** A gradient's colours run at right angles to the lines on which they stay the same, also once it is slanted. */
function lineAfter(matrix: DOMMatrix, start: Point, end: Point) {
  const [from, to] = [matrix.transformPoint(start), matrix.transformPoint(end)];
  const [x, y] = [start.y - end.y, end.x - start.x];
  const same = { x: matrix.a * x + matrix.c * y, y: matrix.b * x + matrix.d * y };
  const share = ((to.x - from.x) * same.x + (to.y - from.y) * same.y) / (same.x ** 2 + same.y ** 2 || 1);
  return { x1: from.x, y1: from.y, x2: to.x - share * same.x, y2: to.y - share * same.y };
}
