import { type model, pictureScale, TEXT_TYPES } from "@wenucraft/canvas-engine";
import { visibleObjects } from "../members";
import { overrideSvg, type Undo, undoAll } from "../overrides";
import { drawInstead } from "../pictures";
import { writeAsPicture } from "../write-as-picture";
import { isOutlined, isUnreadable } from "./outline-fonts";
import { firstFamily } from "./run-style";
import { MISSPELT, textToShapes } from "./text-to-shapes";

/** Writes texts as shapes where their fonts were prepared for it. Those that would be misspelt become pictures, or stay text for a machine: it cuts no pictures. */
export function outlineTexts(objects: model.FabricObject[], isForMachine: boolean, multiplier = pictureScale()): Undo {
  const texts = visibleObjects(objects).filter((object): object is model.FabricText => TEXT_TYPES.has(object.type));
  return undoAll(
    texts.flatMap((text) => {
      const families = familiesOf(text).filter(isOutlined);
      if (families.length === 0) return [];
      // A picture of a member would stand still while its group is changed in another program.
      if (!text.group && families.some(isUnreadable)) return [drawInstead(text, multiplier)];
      return [
        overrideSvg(text, "shapes", (own) => {
          const shapes = textToShapes(own());
          return isForMachine || !shapes.includes(MISSPELT) ? shapes : writeAsPicture(text, multiplier);
        }),
      ];
    }),
  );
}

/** Whether at least some of its letters become shapes. */
export const usesOutlinedFont = (text: model.FabricText): boolean => familiesOf(text).some(isOutlined);

function familiesOf({ fontFamily, styles }: model.FabricText): string[] {
  const letters = Object.values(styles ?? {}).flatMap((line) => Object.values(line));
  const stacks = [fontFamily, ...letters.map((letter) => letter.fontFamily)];
  return [...new Set(stacks.filter((stack) => stack !== undefined).map(firstFamily))];
}
