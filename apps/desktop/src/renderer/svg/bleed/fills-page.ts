import { type Area, drawAlone, effectsOf, isPattern, isPicture, isText, layersOf, model, withProps } from "@wenucraft/canvas-engine";
import { outermost } from "../members";
import { isOpaque, isPhoto } from "../photo";

type FabricObject = model.FabricObject;

/** By how much an element may miss an edge of the page: where all of it is shown, nobody sees a pixel on the screen. */
export const missedBy = ({ zun_canvas_width: w, zun_canvas_height: h }: model.Canvas): number => Math.max(0.5, w / 500, h / 500);

/**
 * What fills the page and ends at its cut, or misses it by a hair: the background picture, then pictures and shapes from below.
 * One that is see-through in places doesn't fill the page: it may be a frame.
 */
export function endingAtCut(canvas: model.Canvas, bleed: number): FabricObject[] {
  const { backgroundImage } = canvas;
  const background = backgroundImage && holdsPage(backgroundImage, canvas) ? [backgroundImage] : [];
  const elements = outermost(canvas.getObjects(), (element) => mayFill(element, canvas) && isOpaqueOnPage(element, canvas));
  return [...background, ...elements].filter((element) => endsAtCut(element, canvas, bleed));
}

/** Also where it leaves a corner free, since it lies askew or is round. */
const endsAtCut = (element: FabricObject, canvas: model.Canvas, bleed: number): boolean =>
  missOf(element, canvas) + bleed > 0.01 || (element !== canvas.backgroundImage && !isOpaqueOnPage(element, canvas, bleed));

function mayFill(element: FabricObject, canvas: model.Canvas): boolean {
  const isKind = element instanceof model.Group ? isPicture(element) : !isText(element) && !isPattern(element);
  return isKind && !isOutlined(element) && holdsPage(element, canvas);
}

const isOutlined = (element: FabricObject) => element.hasStroke() || layersOf(element).strokes.length > 0 || Boolean(effectsOf(element.zunStyles)?.stroke);

const holdsPage = (element: FabricObject, canvas: model.Canvas): boolean => missOf(element, canvas) <= missedBy(canvas);

/** On the page and so much `around` it. Small: only what shines through counts. */
export function isOpaqueOnPage(element: FabricObject, canvas: model.Canvas, around = -missedBy(canvas)): boolean {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  return isOpaque(formOf(element, canvas, { left: -around, top: -around, width: w + 2 * around, height: h + 2 * around }, Math.min(1, 500 / Math.max(w, h))));
}

/** So far inside its cut the page is mirrored around this element: only there is it sure to be whole. */
export const missAtCut = (element: FabricObject, canvas: model.Canvas): number => (isOpaqueOnPage(element, canvas, 0) ? 0 : missedBy(canvas));

/** What an element covers, however faded it is: a dark veil fills the page, too. A background picture doesn't know its canvas. */
export function formOf(element: FabricObject, canvas: model.Canvas, area: Area, scale: number): HTMLCanvasElement {
  const form = { opacity: 1, fill: "#000000", shadow: null, zunStyles: {}, objectCaching: false, canvas };
  const fillBox = (ctx: CanvasRenderingContext2D) => ctx.fillRect(-element.width / 2, -element.height / 2, element.width, element.height);
  // A photo has no holes, and takes long to draw.
  const isBox = element instanceof model.FabricImage && isPhoto(element.getSrc()) && element.filters.length === 0;
  return withProps(element, isBox ? { ...form, _renderFill: fillBox } : form, () => drawAlone([element], area, scale));
}

/** How far an element's box ends inside the page; below zero, how far beyond. It has no room for an outline that the element may lack. */
function missOf(element: FabricObject, { zun_canvas_width: w, zun_canvas_height: h }: model.Canvas): number {
  const toPage = element.calcTransformMatrix();
  const corners = [-0.5, 0.5].flatMap((x) => [-0.5, 0.5].map((y) => new model.Point(x * element.width, y * element.height).transform(toPage)));
  const { left, top, width, height } = model.util.makeBoundingBoxFromPoints(corners);
  return Math.max(left, top, w - left - width, h - top - height);
}

/** Part of a drawing surface, in page units, when the page begins there at `x` and `y`. */
export const inUnits = ({ left, top, width, height }: Area, scale: number, x = 0, y = 0): Area =>
  // A surface cuts fractions of a pixel off.
  ({ left: (left - x) / scale, top: (top - y) / scale, width: (width + 0.5) / scale, height: (height + 0.5) / scale });
