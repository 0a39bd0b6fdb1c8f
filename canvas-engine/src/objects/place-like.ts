import { util, type FabricObject } from "../model";

/** Puts a mask's copy where the mask is: on the page itself, also while the mask is a member of a selection. */
export function placeLike(mask: FabricObject, copy: FabricObject) {
  if (mask.group) util.applyTransformToObject(copy, mask.calcTransformMatrix());
  else copy.set(util.saveObjectTransform(mask));
}
