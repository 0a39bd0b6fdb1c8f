import { FormatText, model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../editing/editing";
import { writeZun } from "../../editing/element-styles";
import { editedRange, hasCharStyles } from "../../editing/texts";

/** Colours an element where its kind shows colour. The colour takes the place of a gradient. */
export function setFill(object: PageObject, colour: string): void {
  const isWhole = editedRange(object) === null;
  if (isWhole && object.zunStyles?.gradientChecked && !(object instanceof model.FabricImage)) writeZun(object, { gradientChecked: false });
  if (object.type === "line") {
    object.set({ stroke: colour });
  } else if (object instanceof model.Group) {
    for (const part of colouredParts(object)) part.set({ fill: colour });
    object.set({ dirty: true });
  } else if (hasCharStyles(object)) {
    FormatText.setStyle(object, "fill", colour);
  } else {
    object.set({ fill: colour });
  }
}

/** What a group's one colour stands for: its painted parts. A ground under all the others stays, or a code would vanish in its own square. */
export function colouredParts(group: model.Group): PageObject[] {
  const painted = group.getObjects().filter(({ fill }) => fill && fill !== "none");
  const [ground, ...others] = painted;
  const coversAll = ground?.type === "rect" && ground.getScaledWidth() >= group.width && ground.getScaledHeight() >= group.height;
  return coversAll && others.length > 0 ? others : painted;
}
