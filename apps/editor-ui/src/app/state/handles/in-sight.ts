import { model } from "@wenucraft/canvas-engine";

/** What a person sees of the board, in page units. */
export interface Sight {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** How the place where a dot is shown stands to the one that it means. */
export interface Reach {
  toTrue(shown: model.Point): model.Point;
  toShown(meant: model.Point): model.Point;
}

const AS_IT_IS: Reach = { toTrue: (point) => point, toShown: (point) => point };

/** A dot beyond what is seen is shown at its edge. From there the whole way to the element's centre stands for the longer one. */
export function reachFor(meant: model.Point, centre: model.Point, sight: Sight | null): Reach {
  if (!sight || isInside(meant, sight)) return AS_IT_IS;
  if (isInside(centre, sight)) {
    const way = meant.subtract(centre);
    const share = Math.min(shareOf(way.x, centre.x, sight.left, sight.right), shareOf(way.y, centre.y, sight.top, sight.bottom));
    if (share > 0) {
      return {
        toTrue: (shown) => centre.add(shown.subtract(centre).scalarDivide(share)),
        toShown: (point) => centre.add(point.subtract(centre).scalarMultiply(share)),
      };
    }
  }
  const edge = new model.Point(model.util.capValue(sight.left, meant.x, sight.right), model.util.capValue(sight.top, meant.y, sight.bottom));
  const apart = meant.subtract(edge);
  return { toTrue: (shown) => shown.add(apart), toShown: (point) => point.subtract(apart) };
}

const isInside = ({ x, y }: model.Point, { left, top, right, bottom }: Sight) => x >= left && x <= right && y >= top && y <= bottom;

/** Of a way along one axis, what lies within. */
const shareOf = (way: number, from: number, least: number, most: number) => (way === 0 ? 1 : Math.min(1, ((way < 0 ? least : most) - from) / way));
