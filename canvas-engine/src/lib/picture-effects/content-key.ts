import { FabricImage, type FabricObject, type Group, isOnBoard } from "../../model";
import { pixelsOf } from "./pixels";

/** Changes whenever what an element shows by itself, before its effects, changes. */
export function contentKey(object: FabricObject): string {
  if (isGroup(object)) return object._objects.map(memberKey).join(",");
  return object instanceof FabricImage ? pictureKey(object) : "";
}

const isGroup = (object: FabricObject): object is Group => "_objects" in object;

const pictureKey = (picture: FabricImage) =>
  [picture._element && pixelsOf(picture._element), picture.cropX, picture.cropY, picture.width, picture.height, picture["_filterScalingX"], isOnBoard(picture)].join("|");

const LOOKS = ["fill", "stroke", "opacity", "visible", "strokeWidth", "strokeDashArray", "paintFirst", "shadow", "text"];
const PLACE = ["left", "top", "width", "height", "scaleX", "scaleY", "angle", "skewX", "skewY", "flipX", "flipY"];

function memberKey(member: FabricObject): string {
  const own = [...LOOKS, ...PLACE].map((name) => valueKey(member.get(name)));
  return `${own.join("/")}(${contentKey(member)})`;
}

/** Gradients, patterns and shadows are replaced, not changed, and each has a number of its own. */
const valueKey = (value: unknown) => (typeof value === "object" && value !== null && "id" in value ? `#${value.id}` : value);
