import { model } from "@wenucraft/canvas-engine";
import { alignBoxes, spaceCentres, spaceEvenly, type Axis, type Box, type Edge, type Move } from "./boxes";
import type { Editing, PageObject } from "../../editing/editing";

/** Arranging several selected elements among themselves. */
export const liningUp = (editing: Editing) => {
  function rearrange(plan: (boxes: Box[]) => Move[]): void {
    const selection = editing.active();
    if (!(selection instanceof model.ActiveSelection)) return;
    const members = selection.getObjects();
    editing.change(members, () => {
      // Members of a selection stand relative to it.
      editing.select([]);
      plan(members.map(boxOf)).forEach(({ x, y }, index) => {
        const member = members[index];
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

function boxOf(object: PageObject): Box {
  object.setCoords();
  return object.getBoundingRect();
}
