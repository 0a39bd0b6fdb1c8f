import { type Area, drawAlone, effectsOf, isPattern, isPicture, isText, layersOf, model, withProps } from "@wenucraft/canvas-engine";
import { outermost } from "./members";
import { isOpaque } from "./photo";

type FabricObject = model.FabricObject;

/** By how much of a page unit an element may miss an edge of the page: nobody sees that while placing it. */
const MISSED = 0.5;

/** The pictures and shapes that fill the whole page. A picture that is see-through in places doesn't: it may be a frame. */
export const elementsFillingPage = (canvas: model.Canvas): FabricObject[] =>
  outermost(canvas.getObjects(), (element) => mayFill(element, canvas) && isOpaque(withProps(element, FORM, () => drawnOnPage(element))));

/** A faded photo and a dark veil fill the page, too. */
const FORM = { opacity: 1, fill: "#000000", zunStyles: {}, objectCaching: false };

function mayFill(element: FabricObject, canvas: model.Canvas): boolean {
  const isKind = element instanceof model.Group ? isPicture(element) : !isText(element) && !isPattern(element);
  return isKind && !element.clipPath && !isOutlined(element) && holdsPage(element, canvas);
}

const isOutlined = (element: FabricObject) => element.hasStroke() || layersOf(element).strokes.length > 0 || Boolean(effectsOf(element.zunStyles)?.stroke);

/** Whether one of these lets nothing beneath it be seen. */
export const hidesPage = (element: FabricObject): boolean =>
  element.getObjectOpacity() === 1 && element.globalCompositeOperation === "source-over" && isOpaque(drawnOnPage(element));

/** Small: only what shines through counts. */
function drawnOnPage(element: FabricObject): HTMLCanvasElement {
  const { zun_canvas_width: w, zun_canvas_height: h } = element.canvas as model.Canvas;
  const area = { left: MISSED, top: MISSED, width: w - 2 * MISSED, height: h - 2 * MISSED };
  return drawAlone([element], area, Math.min(1, 500 / Math.max(w, h)));
}

/** Whether the page, and so much `around` it, lies within an element's box. */
export function holdsPage(element: FabricObject, { zun_canvas_width: w, zun_canvas_height: h }: model.Canvas, around = -MISSED): boolean {
  const { left, top, width, height } = boxOf(element);
  return left <= -around && top <= -around && left + width >= w + around && top + height >= h + around;
}

/** On the page, and without room for an outline that it may not have. */
export function boxOf(element: FabricObject): Area {
  const toPage = element.calcTransformMatrix();
  const corners = [-0.5, 0.5].flatMap((x) => [-0.5, 0.5].map((y) => new model.Point(x * element.width, y * element.height).transform(toPage)));
  return model.util.makeBoundingBoxFromPoints(corners);
}
