import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { outlineOf } from "./outline";
import { inPaintOrder, type Paint, paintFirstOf, paintOf } from "./paint";
import { patternIn } from "./pattern";
import { growthOf, isEven, numbersOf, onScreen, placeBy } from "./place";
import type { Reading } from "./reading";
import { namedIn } from "./references";
import { patternOn } from "./tiled";

export function shapeOf(element: SVGGraphicsElement, reading: Reading): PageObject[] {
  const outline = outlineOf(element);
  if (!outline) return [];
  const matrix = reading.place(element);
  const style = getComputedStyle(element);
  if (reading.isClip) return [pathThrough(outline, matrix, { fillRule: style.clipRule })];

  if ([style.markerStart, style.markerMid, style.markerEnd].some((marker) => namedIn(marker, element))) reading.missing.add("arrowheads");
  const width = parseFloat(style.strokeWidth);
  const hasStroke = width > 0 && style.stroke !== "none";
  // A path's points lie in their place at once, but that would take a stroke's slant away.
  const toPath = hasStroke && !isEven(matrix) ? new DOMMatrix() : matrix;
  const growth = growthOf(toPath) / (style.vectorEffect === "non-scaling-stroke" ? growthOf(onScreen(element)) : 1);
  const painted = (fill: Paint, stroke: Paint): PageObject[] => {
    if (!fill && !stroke) return [];
    const path = pathThrough(outline, toPath, { fill, fillRule: style.fillRule, ...(stroke && { stroke, ...strokeOf(style, width, growth) }) });
    if (!path.width && !path.height) return [];
    const { x, y } = path.pathOffset;
    for (const paint of [fill, stroke]) if (paint instanceof model.Gradient) Object.assign(paint, { offsetX: path.width / 2 - x, offsetY: path.height / 2 - y });
    if (toPath !== matrix) placeBy(path, matrix.translate(x, y));
    return [path];
  };
  return inPaintOrder(
    style,
    patternIn(() => pathThrough(outline, matrix, { fillRule: style.fillRule }), element, reading),
    // A line's fill is never seen, but its colour would be offered as the line's own.
    painted(element.localName === "line" ? null : paintOf(element, "fill", toPath), hasStroke ? paintOf(element, "stroke", toPath) : null),
    hasStroke ? patternOn("stroke", element, reading, () => painted(null, "#000000")) : [],
  );
}

const strokeOf = (style: CSSStyleDeclaration, width: number, growth: number) => ({
  strokeWidth: width * growth,
  // It grows and shrinks with the drawing: a small icon would be nothing but strokes.
  strokeUniform: false,
  strokeLineCap: style.strokeLinecap,
  strokeLineJoin: style.strokeLinejoin,
  strokeMiterLimit: Number(style.strokeMiterlimit),
  strokeDashArray: style.strokeDasharray === "none" ? null : style.strokeDasharray.split(",").map((length) => parseFloat(length) * growth),
  strokeDashOffset: parseFloat(style.strokeDashoffset) * growth,
  paintFirst: paintFirstOf(style),
});

/** Finer than anybody prints a drawing. */
const rounded = (value: string | number) => (typeof value === "number" ? Math.round(value * 1e4) / 1e4 : value);

export function pathThrough(outline: string, matrix: DOMMatrix, looks: object): model.Path {
  const { path } = new model.Path(outline);
  const points = model.util.transformPath(path, numbersOf(matrix), new model.Point()).map((command) => command.map(rounded)) as typeof path;
  return new model.Path(points, { fill: "#000000", strokeWidth: 0, ...looks });
}
