import { Group, LayoutManager, Point, Textbox, util } from "fabric";
import type { ElementRecord } from "./element-record";

interface Size {
  width: number;
  height: number;
}

/**
 * In another font than before, a text may be larger than it was stored. What stands beyond a group's box is cut off:
 * the box grows around such texts, and all members stay where they are on the page.
 */
export function makeRoomForTexts(group: Group, stored: ElementRecord[]): void {
  const larger = group.getObjects().filter((member, index) => (member instanceof Textbox || member instanceof Group) && isLarger(member, stored[index]!));
  if (larger.length === 0) return;
  const { width, height } = group;
  const half = new Point(width, height).scalarDivide(2);
  const box = util.makeBoundingBoxFromPoints([half, half.scalarMultiply(-1), ...larger.flatMap((member) => Object.values(member.calcACoords()))]);
  if (!isLarger(box, group)) return;
  const size = new Point(box.width, box.height);
  const center = new Point(box.left, box.top).add(size.scalarDivide(2)).transform(group.calcOwnMatrix());
  // Not by the group's own layout, which may hang on its mask.
  new LayoutManager().performLayout({ type: "imperative", target: group, overrides: { center, size } });
  for (const member of group.getObjects()) member.setCoords();
}

/** By more than rounding. */
const isLarger = (now: Size, before: Partial<Size>) => now.width - (before.width ?? Infinity) > 1 || now.height - (before.height ?? Infinity) > 1;
