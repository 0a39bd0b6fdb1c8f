import { type FabricObject, Group } from "../model";

/** These elements and all that groups among them hold, at every depth. A drawing is one element, though it has parts. */
export const withMembers = (objects: FabricObject[]): FabricObject[] =>
  objects.flatMap((object) => [object, ...(object instanceof Group && object.zunElementType !== "shape" ? withMembers(object.getObjects()) : [])]);
