import { FormatText, model, withMembers } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../editing/editing";
import { writeZun } from "../../editing/element-styles";
import { editedRange, hasCharStyles, isText } from "../../editing/texts";
import { isBox } from "../adding/drawing/box";
import { textColours } from "../text/typography";

/** Colours an element where its kind shows colour. The colour takes the place of a gradient. */
export function setFill(object: PageObject, colour: string): void {
  const isWhole = editedRange(object) === null;
  if (isWhole && object.zunStyles?.gradientChecked && !(object instanceof model.FabricImage)) writeZun(object, { gradientChecked: false });
  if (object.type === "line") {
    object.set({ stroke: colour });
  } else if (object instanceof model.Group) {
    for (const part of colouredParts(object)) setFill(part, colour);
    object.set({ dirty: true });
  } else if (hasCharStyles(object)) {
    FormatText.setStyle(object, "fill", colour);
  } else {
    object.set({ fill: colour });
  }
}

/** The colours whose place another would take: a gradient has several; null for a pattern or none. */
export function coloursOf(object: PageObject): (string | null)[] {
  if (object instanceof model.FabricImage) return [];
  if (object instanceof model.Group) return colouredParts(object).flatMap(coloursOf);
  const paint = paintOf(object);
  if (paint && typeof paint === "object" && "colorStops" in paint) return paint.colorStops.map(({ color }) => color);
  if (isText(object)) return textColours(object);
  return [typeof paint === "string" && paint !== "none" ? paint : null];
}

/** Whether colours differ, however each is written. */
export function areSeveral([first, ...others]: (string | null)[]): boolean {
  const plain = (colour: string | null) => colour && new model.Color(colour).toRgba();
  return others.some((colour) => colour !== first && plain(colour) !== plain(first!));
}

/** A line is its stroke. */
export const paintOf = (object: PageObject): PageObject["fill"] => (object.type === "line" ? object.stroke : object.fill);

/** What a group's one colour stands for: its painted parts. A ground under all the others stays, or a code would vanish in its own square, and words in their speech bubble. */
function colouredParts(group: model.Group): PageObject[] {
  const painted = group.getObjects().filter((part) => !(part instanceof model.FabricImage) && paintOf(part) && paintOf(part) !== "none");
  const [ground, ...others] = painted;
  // A group's size is a sum of fractions, and may be a hair more than that of its ground.
  const isGround = ground && (isBox(ground) || (withMembers(others).some(isText) && hidesWords(ground)));
  const coversAll = isGround && ground.getScaledWidth() > group.width - 0.5 && ground.getScaledHeight() > group.height - 0.5;
  return coversAll && others.length > 0 ? others : painted;
}

/** Whether words in its middle vanish in its colour. Not within a ring, nor among other words or a drawing's parts. */
function hidesWords(part: PageObject): boolean {
  if (!(part instanceof model.Path)) return !isText(part) && !(part instanceof model.Group);
  const { path, pathOffset: middle, fillRule } = part;
  return new OffscreenCanvas(1, 1).getContext("2d")!.isPointInPath(new Path2D(model.util.joinPath(path)), middle.x, middle.y, fillRule);
}
