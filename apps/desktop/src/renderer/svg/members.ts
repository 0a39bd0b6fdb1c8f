import type { model } from "@wenucraft/canvas-engine";

type FabricObject = model.FabricObject;

export const membersOf = (object: FabricObject): FabricObject[] => ("_objects" in object ? (object._objects as FabricObject[]) : []);

/** The groups around an object, from the inside. */
export const groupsOf = ({ group }: FabricObject): model.Group[] => (group ? [group, ...groupsOf(group)] : []);

/** Objects that are to be seen, at any depth: the members of a group come before the group. */
export const visibleObjects = (objects: FabricObject[]): FabricObject[] =>
  objects.filter(({ visible }) => visible).flatMap((object) => [...visibleObjects(membersOf(object)), object]);

/** Visible objects that match, without those inside one that does. */
export const outermost = (objects: FabricObject[], matches: (object: FabricObject) => boolean): FabricObject[] =>
  objects.filter(({ visible }) => visible).flatMap((object) => (matches(object) ? [object] : outermost(membersOf(object), matches)));
