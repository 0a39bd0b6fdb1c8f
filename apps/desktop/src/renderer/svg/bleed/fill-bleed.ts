import { type Area, canvasOf, model, withProps } from "@wenucraft/canvas-engine";
import { groupsOf } from "../members";
import { override, type Undo, undoAll } from "../overrides";
import type { Ending } from "./ending-at-cut";
import { formOf, inUnits } from "./form";

type FabricObject = model.FabricObject;

/** On a drawing surface, the page goes on beyond its cut as in a mirror, wherever what fills it doesn't reach. What lies above is drawn after that. */
export const fillBleed = (endings: Ending[], canvas: model.Canvas, bleed: number): Undo =>
  undoAll(endings.flatMap((ending) => [...groupsOf(ending.element).map((group) => makeRoom(group, bleed)), mirrorAround(ending, canvas)]));

export const outermostOf = (element: FabricObject): FabricObject => groupsOf(element).at(-1) ?? element;

/** The bitmap on which a group is drawn ends with its stored box. */
function makeRoom(group: model.Group, around: number): Undo {
  const measure = group._getCacheCanvasDimensions;
  return override(group, "_getCacheCanvasDimensions", () => {
    const needed = measure.call(group);
    const { x, y } = group.getObjectScaling();
    const room = (zoom: number) => Math.ceil(2 * around * zoom);
    return { ...needed, width: needed.width + room(needed.zoomX / x), height: needed.height + room(needed.zoomY / y) };
  });
}

function mirrorAround({ element, miss }: Ending, canvas: model.Canvas): Undo {
  const onPage = outermostOf(element);
  const { render } = onPage;
  return override(onPage, "render", (ctx) => {
    render.call(onPage, ctx);
    const toPixels = ctx.getTransform();
    for (const { mirror, ...side } of sidesOf(canvas, toPixels, ctx.canvas, miss)) {
      const { left, top, width, height } = side;
      const own = withProps(onPage, { render }, () => wholePixelsOf(element, canvas, toPixels, side));
      const [beyond, onto] = canvasOf(width, height);
      onto.translate(-left, -top);
      onto.transform(...mirror);
      onto.drawImage(ctx.canvas, 0, 0);
      onto.resetTransform();
      onto.globalCompositeOperation = "destination-out";
      onto.drawImage(own, 0, 0);

      ctx.save();
      ctx.resetTransform();
      ctx.clip(new Path2D(`M${left} ${top}h${width}v${height}h${-width}Z`));
      ctx.globalAlpha = 1;
      ctx.globalCompositeOperation = "destination-in";
      ctx.drawImage(own, left, top);
      ctx.globalCompositeOperation = "lighter";
      ctx.drawImage(beyond, left, top);
      ctx.restore();
    }
  });
}

/** In pixels: what lies beyond the cut at each side, corners included, and the hair inside it that an element may `miss`. */
function sidesOf(canvas: model.Canvas, { a: scale, e, f }: DOMMatrix, { width, height }: HTMLCanvasElement, miss: number): (Area & { mirror: model.TMat2D })[] {
  // But for a rounding.
  const hair = Math.ceil(miss * scale - 0.01);
  const [left, top] = [Math.round(e) + hair, Math.round(f) + hair];
  // A pixel through which the cut goes is filled in part only: it counts as beyond.
  const endOf = (place: number) => Math.floor(place + 0.01) - hair;
  const [right, bottom] = [endOf(e + canvas.zun_canvas_width * scale), endOf(f + canvas.zun_canvas_height * scale)];
  const sides: (Area & { mirror: model.TMat2D })[] = [
    { left: 0, top: 0, width: left, height, mirror: [-1, 0, 0, 1, 2 * left, 0] },
    { left: 0, top: 0, width, height: top, mirror: [1, 0, 0, -1, 0, 2 * top] },
    { left: right, top: 0, width: width - right, height, mirror: [-1, 0, 0, 1, 2 * right, 0] },
    { left: 0, top: bottom, width, height: height - bottom, mirror: [1, 0, 0, -1, 0, 2 * bottom] },
  ];
  return sides.filter((side) => side.width > 0 && side.height > 0);
}

/** Where an element reaches there. The pixels that it fills in part don't count: they hold what lies beneath. */
function wholePixelsOf(element: FabricObject, canvas: model.Canvas, { a: scale, e, f }: DOMMatrix, side: Area): HTMLCanvasElement {
  const area = inUnits(side, scale, e, f);
  // Most end at the cut, and some take long to draw.
  if (!reachesInto(element, area, 1 / scale)) return canvasOf(side.width, side.height)[0];
  const form = formOf(element, canvas, area, scale);
  const ctx = form.getContext("2d")!;
  ctx.resetTransform();
  ctx.globalCompositeOperation = "destination-in";
  // Each time, what is half there becomes a quarter.
  for (let times = 0; times < 8; times += 1) ctx.drawImage(form, 0, 0);
  return form;
}

/** By more than a pixel. */
function reachesInto(element: FabricObject, area: Area, pixel: number): boolean {
  const box = element.getBoundingRect();
  const overlaps = (side: "left" | "top", length: "width" | "height") => Math.min(box[side] + box[length], area[side] + area[length]) - Math.max(box[side], area[side]) > pixel;
  return overlaps("left", "width") && overlaps("top", "height");
}
