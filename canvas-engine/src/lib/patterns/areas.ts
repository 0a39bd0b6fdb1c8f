import { ActiveSelection, type FabricObject, iMatrix, Point, type TMat2D, util } from "../../model";
import { type Box, boxAround, type Size } from "./lattice";
import { pageSizeOf } from "./page-size";

/** What a context shows, in the space in which an object stands. A group shows its members within its box. */
export function visibleArea(ctx: CanvasRenderingContext2D, object: FabricObject): Box {
  const { group } = object;
  if (group && !(group instanceof ActiveSelection)) return boxAround({ x: 0, y: 0 }, group);
  const { a, b, c, d, e, f } = ctx.getTransform();
  const toPage = util.invertTransform(util.multiplyTransformMatrices([a, b, c, d, e, f], spaceOf(object)));
  const { width, height } = ctx.canvas;
  const corners = [new Point(0, 0), new Point(width, 0), new Point(width, height), new Point(0, height)];
  return util.makeBoundingBoxFromPoints(corners.map((corner) => corner.transform(toPage)));
}

/** The space of a selection, whose members are drawn on the page; otherwise the context is in the object's space. */
export const spaceOf = ({ group }: FabricObject): TMat2D =>
  group && !group._transformDone ? group.calcTransformMatrix() : ([...iMatrix] as unknown as TMat2D);

/** What SVG output covers: the page and a quarter of it on each side, for output with a bleed. */
export function writtenArea(object: FabricObject): Box {
  const { group, canvas } = object;
  if (group) return boxAround({ x: 0, y: 0 }, group);
  if (!canvas) return boxAround(object.getRelativeCenterPoint(), sizeOf(object));
  const { width, height } = pageSizeOf(canvas);
  return boxAround({ x: width / 2, y: height / 2 }, { width: 1.5 * width, height: 1.5 * height });
}

/** The size of the upright box around an object. */
export function sizeOf(object: FabricObject): Size {
  const { width, height } = util.makeBoundingBoxFromPoints(Object.values(object.calcACoords()));
  return { width, height };
}
