import { maskAmong, model, seenBox } from "@wenucraft/canvas-engine";
import { alignBoxes, spaceCentres, spaceEvenly, type Axis, type Box, type Edge, type Move } from "./boxes";
import type { Editing } from "../../editing/editing";

/** Arranging several selected elements among themselves. */
export const liningUp = (editing: Editing) => {
  function rearrange(plan: (boxes: Box[]) => Move[]): void {
    const selection = editing.active();
    if (!(selection instanceof model.ActiveSelection)) return;
    const members = selection.getObjects();
    // A picture keeps its place in its mask, unless just these two are lined up.
    const leaders = members.map((member) => (members.length > 2 && maskAmong(members, member)) || member);
    const seen = [...new Set(leaders)];
    editing.change(members, () => {
      // Members of a selection stand relative to it.
      editing.select([]);
      const moves = plan(seen.map(seenBox));
      members.forEach((member, index) => {
        const { x, y } = moves[seen.indexOf(leaders[index])];
        member.set({ left: member.left + x, top: member.top + y });
        member.setCoords();
      });
      editing.select(members);
    });
  }

  return {
    alignSelected: (edge: Edge): void => rearrange((boxes) => alignBoxes(boxes, edge)),
    /** Equal gaps between three or more elements; the outermost stay. */
    distributeSelected: (axis: Axis): void => rearrange((boxes) => spaceEvenly(boxes, axis)),
    /** Equal steps between the centres of three or more elements; the outermost stay. */
    distributeCentres: (axis: Axis): void => rearrange((boxes) => spaceCentres(boxes, axis)),
  };
};
