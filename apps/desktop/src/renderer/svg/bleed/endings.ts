import { isSvgUrl, model } from "@wenucraft/canvas-engine";
import { elementsFillingPage, holdsPage, isOpaqueOnPage, missedBy } from "./fills-page";

type FabricObject = model.FabricObject;

export interface Ending {
  element: FabricObject;
  /** To where it is larger, in the group in which it stands. */
  larger: model.TMat2D;
  kind: "shape" | "photo" | "drawing" | "frame";
}

/** What fills the page and ends at its cut, or misses it by a hair: in the bleed the same goes on, a little larger. */
export function endingAtCut(canvas: model.Canvas, bleed: number): Ending[] {
  if (bleed <= 0) return [];
  const { backgroundImage, zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const background = backgroundImage && holdsPage(backgroundImage, canvas) ? [backgroundImage] : [];
  const scale = 1 + (2 * (bleed + 2 * missedBy(canvas))) / Math.min(w, h);
  const grown: model.TMat2D = [scale, 0, 0, scale, (w / 2) * (1 - scale), (h / 2) * (1 - scale)];
  return [...background, ...elementsFillingPage(canvas)].filter((element) => !holdsPage(element, canvas, bleed)).map((element) => {
    const group = element.group?.calcTransformMatrix() ?? model.iMatrix;
    const larger = model.util.multiplyTransformMatrixArray([model.util.invertTransform(group), grown, group]);
    return { element, larger, kind: kindOf(element, canvas) };
  });
}

function kindOf(element: FabricObject, canvas: model.Canvas): Ending["kind"] {
  const isImage = element instanceof model.FabricImage;
  // Of the elements, only opaque ones fill the page.
  if (element === canvas.backgroundImage && !isOpaqueOnPage(element, canvas)) return "frame";
  if (!isImage && !(element instanceof model.Group) && !(element.fill instanceof model.Pattern)) return "shape";
  return !element.group && (!isImage || isSvgUrl(element.getSrc())) ? "drawing" : "photo";
}

/** The bleed, and so much of the page, as a path. */
export const ringAround = ({ zun_canvas_width: w, zun_canvas_height: h }: model.Canvas, bleed: number, inner = 0): string =>
  `M${-bleed} ${-bleed}H${w + bleed}V${h + bleed}H${-bleed}ZM${inner} ${inner}V${h - inner}H${w - inner}V${inner}Z`;
