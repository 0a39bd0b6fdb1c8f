import { type FabricObject, type TBBox, util } from "../model";
import { withMembers } from "./with-members";

/** A repeated text masks through the copy that repeats it. */
export const isMaskedBy = ({ clipPath }: FabricObject, id: string | undefined): boolean =>
  Boolean(id && clipPath) && (clipPath!.id === id || clipPath!.zunFlowObjectId === id);

/** Among these, the shape or text that a picture is seen through. */
export const maskAmong = (objects: FabricObject[], picture: FabricObject): FabricObject | undefined =>
  picture.clipPath && !picture.clipPath.inverted ? objects.find(({ id }) => isMaskedBy(picture, id)) : undefined;

/** An object's box on the page. Of a group, the hidden rests of masked pictures don't count. */
export function seenBox(object: FabricObject): TBBox {
  const parts = withMembers([object]).filter((part) => withMembers([part]).length === 1);
  const seen = parts.filter((part) => !maskAmong(parts, part));
  const isWhole = seen.length === parts.length;
  // Without the places of all handles, which take most of the time.
  for (const part of isWhole ? [object] : seen) part.aCoords = part.calcACoords();
  return isWhole ? object.getBoundingRect() : util.makeBoundingBoxFromPoints(seen.flatMap((part) => part.getCoords()));
}
