import { isBlended, model, pictureEffects, stylePasses } from "@wenucraft/canvas-engine";
import { blends } from "./blend-modes";
import { membersOf, visibleObjects } from "./members";
import { override, overrideSvg, type Undo, undoAll } from "./overrides";
import { inPageUnits } from "./shadows";

type FabricObject = model.FabricObject;

/** Members of a group that is drawn as one blend with each other only; those that are drawn one by one take over the look of their group. */
export function partGroups(objects: FabricObject[]): Undo {
  // The groups around others first.
  const groups = visibleObjects(objects).reverse().filter((object) => object instanceof model.Group);
  const whole = drawnAsOne(groups);
  const alone = groups.filter(blendsWithNothing).map((group) => override(group, "globalCompositeOperation", "source-over"));
  return undoAll([...alone, ...groups.flatMap((group) => (whole.has(group) ? keepBlending(group) : part(group)))]);
}

/** Around further shadows, the page draws the members one by one, unless they blend themselves. */
const blendsWithNothing = (group: model.Group): boolean =>
  stylePasses(group).length > 0 && !group.clipPath && !pictureEffects(group) && !membersOf(group).some(isBlended);

/** The groups that the page draws on bitmaps of their own first. Where a member casts a shadow, and inside such a bitmap, it draws the members one by one. */
function drawnAsOne(groups: model.Group[]): Set<model.Group> {
  // A group that is asked remembers its answer, for its members and for the next drawing.
  const remembered = groups.map(({ ownCaching }) => ownCaching);
  const whole = groups.filter((group) => group.shouldCache() || pictureEffects(group) !== null);
  groups.forEach((group, i) => (group.ownCaching = remembered[i]));
  return new Set(whole);
}

const keepBlending = (group: model.Group): Undo[] =>
  visibleObjects(membersOf(group)).some(blends) ? [overrideSvg(group, "members", (own) => `<g style="isolation:isolate">${own()}</g>\n`)] : [];

/** Each fades and casts the shadow by itself, and the group blends with nothing. */
function part(group: model.Group): Undo[] {
  const { opacity, shadow } = group;
  const ownShadow = shadow && inPageUnits(shadow, group);
  return [
    override(group, "opacity", 1), override(group, "shadow", null), override(group, "globalCompositeOperation", "source-over"),
    ...membersOf(group).flatMap((member) => [override(member, "opacity", opacity * member.opacity), override(member, "shadow", member.shadow ?? ownShadow)]),
  ];
}
