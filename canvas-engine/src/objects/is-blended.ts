import { type FabricObject, Group } from "../model";

/** A blend mode works on what lies beneath, which a bitmap of its own doesn't have. Members of a group that isn't on one blend with the page. */
export const isBlended = (object: FabricObject): boolean =>
  (object.globalCompositeOperation || "source-over") !== "source-over" || (object instanceof Group && object.getObjects().some(isBlended));
