import type { model } from "@wenucraft/canvas-engine";
import { membersOf } from "./members";
import { override, type Undo, undoAll } from "./overrides";

/** Leaves out what is hidden or lies beside the page: a machine would cut it all the same. */
export const leaveOutUnseen = (objects: model.FabricObject[]): Undo =>
  undoAll([...objects.filter((object) => !object.isOnScreen()), ...hiddenIn(objects)].map((object) => override(object, "toSVG", () => "")));

const hiddenIn = (objects: model.FabricObject[]): model.FabricObject[] => objects.flatMap((object) => (object.isNotVisible() ? [object] : hiddenIn(membersOf(object))));
