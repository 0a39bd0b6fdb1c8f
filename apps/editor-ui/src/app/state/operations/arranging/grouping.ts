import { model, mongoObjectId } from "@wenucraft/canvas-engine";
import type { Editing } from "../../editing/editing";

const PATTERNS = ["imagePattern", "textboxPattern"];

export const grouping = (editing: Editing) => ({
  /** False when fewer than two elements are selected, or a pattern is among them: its tiles can't join a group. */
  group(): boolean {
    const selection = editing.active();
    if (!(selection instanceof model.ActiveSelection)) return false;
    const canvas = editing.canvas()!;
    const members = canvas.getObjects().filter((object) => object.group === selection);
    if (members.some(({ type }) => PATTERNS.includes(type))) return false;
    const place = canvas.getObjects().indexOf(members.at(-1)!) - members.length + 1;
    editing.select([]);
    canvas.remove(...members);
    const group = new model.Group(members);
    group.set({ id: mongoObjectId(), zunElementType: "group", zunName: "Group" });
    canvas.insertAt(place, group);
    editing.select([group]);
    editing.changed();
    return true;
  },

  /** False for a drawing from an SVG file, which is one element though it has parts. */
  ungroup(): boolean {
    const group = editing.active();
    if (!(group instanceof model.Group) || group.type !== "group" || group.zunElementType === "shape") return false;
    const canvas = editing.canvas()!;
    const place = canvas.getObjects().indexOf(group);
    editing.select([]);
    canvas.remove(group);
    const members = group.removeAll();
    canvas.insertAt(place, ...members);
    editing.select(members);
    editing.bringAlong(members);
    editing.changed();
    return true;
  },
});
