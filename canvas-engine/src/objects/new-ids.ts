import type { FabricObject } from "../model";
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
