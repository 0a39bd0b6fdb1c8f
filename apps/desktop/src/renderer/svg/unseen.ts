import type { model } from "@wenucraft/canvas-engine";
import { membersOf } from "./members";
import { override, type Undo, undoAll } from "./overrides";

type FabricObject = model.FabricObject;

/** Some programs show what is hidden, and a machine would cut it. */
export const leaveOutHidden = (objects: FabricObject[]): Undo => leaveOut(hiddenIn(objects));

/** A machine would cut what lies beside the page, too. */
export const leaveOutBesidePage = (objects: FabricObject[]): Undo => leaveOut(objects.filter((object) => !object.isOnScreen()));

const leaveOut = (objects: FabricObject[]): Undo => undoAll(objects.map((object) => override(object, "toSVG", () => "")));

const hiddenIn = (objects: FabricObject[]): FabricObject[] => objects.flatMap((object) => (object.isNotVisible() ? [object] : hiddenIn(membersOf(object))));
