import { isPattern, isPicture, model } from "@wenucraft/canvas-engine";
import { outermost } from "../members";
import { isOpaque } from "../photo";
import { goesOnAsItIs } from "./as-it-is";
import { formOf } from "./form";

type FabricObject = model.FabricObject;

/** What ends at the cut, or misses it by a hair: it spans the page, or is a band along some of its edges. */
export interface Ending {
  element: FabricObject;
  /** Whether it covers all of the page, or of its own box there, however faded it is: a dark veil does, a frame doesn't. */
  isWhole: boolean;
  /** How far inside the cut it may begin. */
  miss: number;
}

/** By how much an element may miss an edge of the page: where all of it is shown, nobody sees a pixel on the screen. */
export const missedBy = ({ zun_canvas_width: w, zun_canvas_height: h }: model.Canvas): number => Math.max(0.5, w / 500, h / 500);

/** From below, the background picture first. */
export function endingAtCut(canvas: model.Canvas, bleed: number): Ending[] {
  const { backgroundImage } = canvas;
  const elements = outermost([...(backgroundImage ? [backgroundImage] : []), ...canvas.getObjects()], isOnePiece);
  return elements.map((element) => endingOf(element, canvas, bleed)).filter((ending) => ending !== undefined);
}

/** A drawing ends with all of its parts, a group with each member. A pattern goes on by itself. */
const isOnePiece = (element: FabricObject) => (element instanceof model.Group ? isPicture(element) : !isPattern(element));

function endingOf(element: FabricObject, canvas: model.Canvas, bleed: number): Ending | undefined {
  const miss = missOf(element, canvas);
  if (miss > missedBy(canvas)) return bandOf(element, canvas, bleed);
  const form = formOnPage(element, canvas);
  const isWhole = isOpaque(form, 1);
  // A frame that reaches well into the bleed was made for it. A photo there may lie askew, and leave white corners.
  const hasBleed = miss < -bleed / 2 && (!isWhole || isOpaque(formOnPage(element, canvas, bleed)));
  if (hasBleed || !(isWhole || hasInkAlongEdge(form))) return undefined;
  const isSoft = isWhole && !isOpaque(form);
  return { element, isWhole, miss: isSoft ? missedBy(canvas) : Math.max(0, miss) };
}

/** What lies along some edges only goes on there when it fills its box, or is a picture that is cut off, such as a portrait without its ground. Words aren't meant to go on. */
function bandOf(element: FabricObject, canvas: model.Canvas, bleed: number): Ending | undefined {
  const spans = spansOf(element, canvas);
  const edges = spans.flatMap(({ start, end, page, atStart, atEnd }) => [...(atStart ? [start] : []), ...(atEnd ? [page - end] : [])]);
  const isOnPage = spans.every(({ start, end, page }) => start < page && end > 0);
  const gap = Math.max(0, ...edges);
  const ending = { element, isWhole: true, miss: gap && gap + missedBy(canvas) };
  if (!isOnPage || !edges.some((inside) => inside > -bleed) || element instanceof model.FabricText || !goesOnAsItIs(ending)) return undefined;
  const box = element.getBoundingRect();
  const scale = Math.max(10 / Math.min(box.width, box.height), Math.min(1, 500 / Math.max(box.width, box.height)));
  const form = formOf(element, canvas, box, scale);
  // What hangs over would show through it as in a mirror, inside the cut.
  const isCutOff = element instanceof model.FabricImage && edges.length < 4 && edges.every((inside) => inside > -missedBy(canvas)) && hasInkAlongEdge(form);
  return isOpaque(form, 1) || isCutOff ? ending : undefined;
}

/** From left to right, and from top to bottom: where an element lies, and whether it reaches the edges of the page. */
export function spansOf(element: FabricObject, canvas: model.Canvas) {
  const { left, top, width, height } = element.getBoundingRect();
  const hair = missedBy(canvas);
  const spanOf = (start: number, end: number, page: number) => ({ start, end, page, atStart: start <= hair, atEnd: end >= page - hair });
  return [spanOf(left, left + width, canvas.zun_canvas_width), spanOf(top, top + height, canvas.zun_canvas_height)] as const;
}

/** How far the page's corners lie outside of an element; below zero, inside. Its box has room for an outline that it may lack. */
function missOf(element: FabricObject, { zun_canvas_width: w, zun_canvas_height: h }: model.Canvas): number {
  const toElement = model.util.invertTransform(element.calcTransformMatrix());
  const corners = [0, w].flatMap((x) => [0, h].map((y) => new model.Point(x, y).transform(toElement)));
  const scale = element.getObjectScaling();
  const outline = element.hasStroke() ? (element.strokeWidth / 2) * (element.strokeUniform ? 1 : Math.min(scale.x, scale.y)) : 0;
  return Math.max(...corners.flatMap(({ x, y }) => [(Math.abs(x) - element.width / 2) * scale.x, (Math.abs(y) - element.height / 2) * scale.y])) - outline;
}

/** On the page and so much `around` it. Small: only what shines through counts. */
function formOnPage(element: FabricObject, canvas: model.Canvas, around = 0): HTMLCanvasElement {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  return formOf(element, canvas, { left: -around, top: -around, width: w + 2 * around, height: h + 2 * around }, Math.min(1, 500 / Math.max(w, h)));
}

/** On a fifth of a side or more: a circle only touches it. */
function hasInkAlongEdge(form: HTMLCanvasElement): boolean {
  const { width, height } = form;
  const isInked = (...side: [x: number, y: number, width: number, height: number]) => {
    const pixels = new Uint32Array(form.getContext("2d")!.getImageData(...side).data.buffer);
    return pixels.filter((pixel) => pixel >>> 24 > 0).length >= pixels.length / 5;
  };
  return isInked(0, 0, width, 1) || isInked(0, height - 1, width, 1) || isInked(0, 0, 1, height) || isInked(width - 1, 0, 1, height);
}
