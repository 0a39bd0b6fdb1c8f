import { inForcedCase } from "@wenucraft/canvas-engine";
import { isText } from "../../editing/texts";
import { setFontSize } from "../text/shaping/curves";
import { setWholeText } from "../text/text-content";
import type { Commit, Editing } from "../../editing/editing";
import { setFill } from "./fill";

interface ElementPatch {
  text?: string;
  /** Where in `text` somebody is typing. */
  caret?: number;
  fill?: string;
  left?: number;
  top?: number;
  angle?: number;
  opacity?: number;
}

/** The inspector's settings. `commit` is false while a slider drags or a colour moves: only the end is an undo step. */
export const properties = (editing: Editing) => ({
  /** On the selected object: several elements are placed and turned as one. */
  apply({ text, caret, fill, angle, ...plain }: ElementPatch, commit: Commit = true): void {
    const object = editing.active();
    if (!object) return;
    editing.change([object], () => {
      if (text !== undefined && isText(object)) setWholeText(object, inForcedCase(object, text), caret);
      if (fill !== undefined) setFill(object, fill);
      object.set(plain);
      if (angle !== undefined) object.rotate(angle);
    }, commit);
  },

  /** On each selected element that knows the setting. */
  applyEach({ fill, opacity, fontSize }: { fill?: string; opacity?: number; fontSize?: number }, commit = true): void {
    const objects = editing.eachTarget().filter((object) => fill !== undefined || opacity !== undefined || isText(object));
    if (objects.length === 0) return;
    editing.change(objects, () => {
      for (const object of objects) {
        if (fill !== undefined) setFill(object, fill);
        if (opacity !== undefined) object.set({ opacity });
        if (fontSize !== undefined && isText(object)) setFontSize(object, fontSize);
      }
    }, commit);
  },
});
