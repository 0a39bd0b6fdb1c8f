import { drawAlone, effectsOf, isPattern, isPicture, isText, layersOf, model, withProps } from "@wenucraft/canvas-engine";
import { outermost } from "../members";
import { isOpaque } from "../photo";

type FabricObject = model.FabricObject;

/** By how much an element may miss an edge of the page: where all of it is shown, nobody sees a pixel on the screen. */
export const missedBy = ({ zun_canvas_width: w, zun_canvas_height: h }: model.Canvas): number => Math.max(0.5, w / 500, h / 500);

/** The pictures and shapes that fill the whole page. A picture that is see-through in places doesn't: it may be a frame. */
export const elementsFillingPage = (canvas: model.Canvas): FabricObject[] =>
  outermost(canvas.getObjects(), (element) => mayFill(element, canvas) && isOpaqueOnPage(element, canvas));

/** A faded photo and a dark veil fill the page, too. */
const FORM = { opacity: 1, fill: "#000000", zunStyles: {}, objectCaching: false };

function mayFill(element: FabricObject, canvas: model.Canvas): boolean {
  const isKind = element instanceof model.Group ? isPicture(element) : !isText(element) && !isPattern(element);
  return isKind && !element.clipPath && !isOutlined(element) && holdsPage(element, canvas);
}

const isOutlined = (element: FabricObject) => element.hasStroke() || layersOf(element).strokes.length > 0 || Boolean(effectsOf(element.zunStyles)?.stroke);

/** Small: only what shines through counts. */
export function isOpaqueOnPage(element: FabricObject, canvas: model.Canvas): boolean {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const missed = missedBy(canvas);
  const area = { left: missed, top: missed, width: w - 2 * missed, height: h - 2 * missed };
  // A background picture doesn't know its canvas.
  return isOpaque(withProps(element, { ...FORM, canvas }, () => drawAlone([element], area, Math.min(1, 500 / Math.max(w, h)))));
}

/** Whether the page, and so much `around` it, lies within an element's box. */
export const holdsPage = (element: FabricObject, canvas: model.Canvas, around = -missedBy(canvas)): boolean => missOf(element, canvas) <= -around;

/** How far an element's box ends inside the page; below zero, how far beyond. It has no room for an outline that the element may lack. */
export function missOf(element: FabricObject, { zun_canvas_width: w, zun_canvas_height: h }: model.Canvas): number {
  const toPage = element.calcTransformMatrix();
  const corners = [-0.5, 0.5].flatMap((x) => [-0.5, 0.5].map((y) => new model.Point(x * element.width, y * element.height).transform(toPage)));
  const { left, top, width, height } = model.util.makeBoundingBoxFromPoints(corners);
  return Math.max(left, top, w - left - width, h - top - height);
}
