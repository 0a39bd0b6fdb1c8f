import type { model } from "@wenucraft/canvas-engine";

type FabricObject = model.FabricObject;

export const membersOf = (object: FabricObject): FabricObject[] => ("_objects" in object ? (object._objects as FabricObject[]) : []);

/** Objects that are to be seen, at any depth: the members of a group come before the group. */
export const visibleObjects = (objects: FabricObject[]): FabricObject[] =>
  objects.filter(({ visible }) => visible).flatMap((object) => [...visibleObjects(membersOf(object)), object]);
