import type { FabricObject, Group } from "../model";
import { mongoObjectId } from "../util/element-id";
import { withMembers } from "./with-members";

/**
 * Gives copies, and all that they hold, ids of their own where the old ones are taken.
 * What followed or was masked by one of the originals belongs to its copy then.
 */
export function renewIds(copies: FabricObject[], isTaken: (id: string) => boolean = () => true): void {
  for (const copy of copies) copy.id ||= mongoObjectId();
  const all = withMembers(copies);
  const renewed = new Map(all.flatMap(({ id }) => (id && isTaken(id) ? [[id, mongoObjectId()]] : [])));
  const current = (id: string | undefined) => renewed.get(id ?? "") ?? id;
  for (const object of all) {
    for (const link of [object, object.clipPath]) {
      if (link) Object.assign(link, { id: current(link.id), zunFlowObjectId: current(link.zunFlowObjectId) });
    }
  }
}

/**
 * Copied groups once kept their members' ids, by which masks and texts find what belongs to them: each group gets ids
 * of its own where an element beside or below it has the same.
 */
export function renewTwins(siblings: FabricObject[], taken = new Set<string>()): void {
  renewUpperTwins(siblings);
  const isTaken = (id: string | undefined) => id !== undefined && taken.has(id);
  for (const { id } of siblings) if (id) taken.add(id);
  for (const group of siblings) {
    // A drawing is one element, though it has parts.
    if (withMembers([group]).length === 1) continue;
    const members = (group as Group).getObjects();
    if (withMembers(members).some(({ id }) => isTaken(id))) renewIds(members, isTaken);
    renewTwins(members, taken);
  }
}

/** Such groups may have been taken apart since: what was copied together still belongs together. */
function renewUpperTwins(siblings: FabricObject[]): void {
  const lowest = new Map(siblings.toReversed().map((object) => [object.id, object]));
  const upper = siblings.filter((object) => object.id && lowest.get(object.id) !== object);
  if (upper.length === 0) return;
  renewUpperTwins(upper);
  renewIds(upper, (id) => lowest.has(id));
}
