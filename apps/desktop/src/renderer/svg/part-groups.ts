import { model } from "@wenucraft/canvas-engine";
import { isDrawnAsOne, membersOf, visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";
import { inPageUnits } from "./shadows";

type FabricObject = model.FabricObject;

/** Members that are drawn one by one fade and cast the shadow of their group each for itself, and the group blends with nothing. */
export function partGroups(objects: FabricObject[]): Undo {
  const undos: Undo[] = [];
  // The groups around others first.
  for (const group of visibleObjects(objects).reverse()) {
    if (!(group instanceof model.Group) || isDrawnAsOne(group)) continue;
    const { opacity, shadow } = group;
    const ownShadow = shadow && inPageUnits(shadow, group);
    undos.push(override(group, "opacity", 1), override(group, "shadow", null), override(group, "globalCompositeOperation", "source-over"));
    for (const member of membersOf(group)) undos.push(override(member, "opacity", opacity * member.opacity), override(member, "shadow", member.shadow ?? ownShadow));
  }
  return undoAll(undos);
}
