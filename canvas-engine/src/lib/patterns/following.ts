import { Canvas, type FabricObject, Point, type TMat2D, util } from "../../model";
import { pageSizeOf } from "./page-size";
import { isPattern, type Pattern, proportionOf } from "./pattern";

/** Keeps a pattern on the canvas within reach while it is dragged, and pattern rectangles beside it. */
export function followGestures(pattern: Pattern): void {
  let listeners: VoidFunction[] = [];
  const isMoved = (target?: FabricObject) => target === pattern || (target !== undefined && target === pattern.group);

  pattern.on("added", ({ target: canvas }) => {
    if (!(canvas instanceof Canvas)) return;
    const follow = ({ target }: { target: FabricObject }) => {
      if (isMoved(target)) pattern.updateMinions(target);
    };
    const reshape = ({ target }: { target: FabricObject }) => {
      if (target === pattern) keepColumnShift(pattern);
    };
    listeners = [
      canvas.on("text:editing:entered", ({ target }) => {
        if (target === (pattern as FabricObject)) rememberProportion(pattern);
      }),
      canvas.on("text:changed", reshape),
      canvas.on("object:resizing", reshape),
      canvas.on("mouse:down:before", ({ target }) => {
        if (isMoved(target)) pattern.beforeUpdateMinions(target);
      }),
      canvas.on("object:moving", (event) => {
        if (isMoved(event.target)) keepInReach(event.target, canvas);
        follow(event);
      }),
      canvas.on("object:scaling", follow),
      canvas.on("object:rotating", follow),
    ];
  });
  pattern.on("removed", ({ target }) => {
    if (target instanceof Canvas) listeners.forEach((stop) => stop());
  });
}

/** However far an object is dragged, its box still touches the page. */
function keepInReach(object: FabricObject, canvas: Canvas) {
  const { width, height } = util.makeBoundingBoxFromPoints(Object.values(object.calcACoords()));
  const page = pageSizeOf(canvas);
  const centre = object.getRelativeCenterPoint();
  const x = util.capValue(-width / 2, centre.x, page.width + width / 2);
  const y = util.capValue(-height / 2, centre.y, page.height + height / 2);
  if (x === centre.x && y === centre.y) return;
  object.setPositionByOrigin(new Point(x, y), "center", "center");
  object.setCoords();
}

const proportions = new WeakMap<Pattern, number>();

const rememberProportion = (pattern: Pattern) => void proportions.set(pattern, proportionOf(pattern));

/** The shift of columns is a part of a tile's height, but stored as a part of its width. */
function keepColumnShift(pattern: Pattern): void {
  const [before, now] = [proportions.get(pattern), proportionOf(pattern)];
  if (before && before !== now) pattern.imagePatternVerticalOffset *= now / before;
  rememberProportion(pattern);
}

/** What goes along with a pattern, and how it stands to what moves. */
const relations = new WeakMap<Pattern, Map<FabricObject, TMat2D>>();

export function rememberRelations(pattern: Pattern, target: FabricObject): void {
  rememberProportion(pattern);
  const toTarget = util.invertTransform(target.calcTransformMatrix());
  const relationOf = (follower: FabricObject) => util.multiplyTransformMatrices(toTarget, follower.calcTransformMatrix());
  relations.set(pattern, new Map(followersOf(pattern, target).map((follower) => [follower, relationOf(follower)])));
}

export function restoreRelations(pattern: Pattern, target: FabricObject): void {
  keepColumnShift(pattern);
  for (const [follower, relation] of relations.get(pattern) ?? []) {
    util.applyTransformToObject(follower, util.multiplyTransformMatrices(target.calcTransformMatrix(), relation));
    follower.setCoords();
  }
}

/** A pattern with a rectangle takes every other such pattern on the canvas along, unless it is changed among others. */
function followersOf(pattern: Pattern, target: FabricObject): FabricObject[] {
  const { imagePatternRect, canvas } = pattern;
  if (!imagePatternRect) return [];
  if (target !== pattern || pattern.group || !canvas) return [imagePatternRect];
  const others = canvas.getObjects().filter((other): other is Pattern => other !== pattern && isPattern(other));
  return [imagePatternRect, ...others.flatMap((other) => (other.imagePatternRect ? [other, other.imagePatternRect] : []))];
}
