import { CurvedText, type model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

/** Writes each letter on a curve as one with its outline. Elsewhere all outlines stand behind all letters: a machine would cut along both. */
export const joinLetters = (objects: model.FabricObject[]): Undo =>
  undoAll(visibleObjects(objects).filter((object) => object instanceof CurvedText).map((text) => override(text, "layers", () => [{}])));
