import { type Area, drawAlone, model, withProps } from "@wenucraft/canvas-engine";
import { isPhoto } from "../photo";

/** What an element covers, however faded it is. A background picture doesn't know its canvas. */
export function formOf(element: model.FabricObject, canvas: model.Canvas, area: Area, scale: number): HTMLCanvasElement {
  const form = { opacity: 1, fill: element.hasFill() ? "#000000" : null, shadow: null, zunStyles: {}, objectCaching: false, canvas };
  const fillBox = (ctx: CanvasRenderingContext2D) => ctx.fillRect(-element.width / 2, -element.height / 2, element.width, element.height);
  // A photo has no holes, and takes long to draw.
  const isBox = element instanceof model.FabricImage && isPhoto(element.getSrc()) && element.filters.length === 0;
  const drawn = withProps(element, isBox ? { ...form, _renderFill: fillBox } : form, () => drawAlone([element], area, scale));
  // What is masked has a bitmap of its own, which is black now.
  element.dirty = true;
  return drawn;
}

/** Part of a drawing surface, in page units, when the page begins there at `x` and `y`. */
export const inUnits = ({ left, top, width, height }: Area, scale: number, x = 0, y = 0): Area =>
  // A surface cuts fractions of a pixel off.
  ({ left: (left - x) / scale, top: (top - y) / scale, width: (width + 0.5) / scale, height: (height + 0.5) / scale });
