import { type FabricObject, Point, util } from "../model";
import type { Anchor, Look, Rest } from "./element-animation";

const PLACE = ["left", "top", "angle", "scaleX", "scaleY", "skewX", "skewY", "flipX", "flipY", "opacity"] as const;

const share = (value: number) => Math.min(1, Math.max(0, value));

/** An object that is moved, and knows its way back. */
export class Performer {
  private readonly own;
  /** How it stands on its page. */
  readonly rest: Rest;

  constructor(readonly object: FabricObject, private readonly anchor?: Anchor) {
    this.own = util.pick(object, [...PLACE]);
    this.rest = measure(object, anchor);
  }

  show({ left, top, angle, scaleX, scaleY, opacity }: Look): void {
    const { object, anchor } = this;
    // Made where it will stand, its bitmap falls onto whole pixels there.
    if (!object._cacheCanvas && object.shouldCache()) object.renderCache.call(object as never);
    // Easings swing beyond their ends, where a size would turn into a mirrored one.
    object.set({ angle, scaleX: Math.max(0, scaleX), scaleY: Math.max(0, scaleY), opacity: share(opacity) });
    if (anchor) object.setPositionByOrigin(new Point(left, top), ...anchor);
    else object.set({ left, top });
  }

  /** Brings along what lies behind the object, with the same middle. */
  take(other: FabricObject): void {
    const { angle, scaleX, scaleY, opacity } = this.object;
    other.set({ angle, scaleX, scaleY, opacity });
    other.setPositionByOrigin(this.object.getCenterPoint(), "center", "center");
  }

  putBack(): void {
    Object.assign(this.object, this.own);
  }
}

export function measure(object: FabricObject, anchor?: Anchor): Rest {
  const { angle, scaleX, scaleY, opacity, width, height } = object;
  const { x: left, y: top } = anchor ? object.getPositionByOrigin(...anchor) : { x: object.left, y: object.top };
  object.setCoords();
  const box = object.getBoundingRect();
  return { left, top, angle, scaleX, scaleY, opacity, width, height, box, center: object.getCenterPoint() };
}
