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

/** What a group's one colour stands for: its painted parts. What others stand on stays, or words would vanish in their speech bubble, and a code in its own square. */
function colouredParts(group: model.Group): PageObject[] {
  const painted = group.getObjects().filter((part) => !(part instanceof model.FabricImage) && paintOf(part) && paintOf(part) !== "none");
  const words = painted.map((part) => withMembers([part]).filter(isText).map(placeOfWords));
  if (words.flat().length === 0) return painted.length > 1 && coversAll(painted[0]!, group) ? painted.slice(1) : painted;
  const carriesWords = (part: PageObject, index: number) => words[index]!.length === 0 && isPaintedAt(part, words.slice(index + 1).flat());
  return painted.filter((part, index) => !carriesWords(part, index));
}

/** A group's size is a sum of fractions, and may be a hair more than that of its ground. */
const coversAll = (part: PageObject, group: model.Group) =>
  isBox(part) && part.getScaledWidth() > group.width - 0.5 && part.getScaledHeight() > group.height - 0.5;

/** Words around a circle leave its middle free. */
const placeOfWords = (text: PageObject): model.Point =>
  new model.Point(text instanceof model.Textbox ? 0 : -text.width / 2, 0).transform(text.calcTransformMatrix());

/** Within a ring, nothing is painted. */
function isPaintedAt(part: PageObject, points: model.Point[]): boolean {
  if (points.length === 0 || !paintOf(part) || paintOf(part) === "none") return false;
  if (part instanceof model.Group) return part.getObjects().some((member) => isPaintedAt(member, points));
  const toPart = model.util.invertTransform(part.calcTransformMatrix());
  const inBox = points.map((point) => point.transform(toPart)).filter(({ x, y }) => Math.abs(x) <= part.width / 2 && Math.abs(y) <= part.height / 2);
  if (!(part instanceof model.Path) || inBox.length === 0) return inBox.length > 0;
  const { path, pathOffset, fillRule } = part;
  const [context, outline] = [new OffscreenCanvas(1, 1).getContext("2d")!, new Path2D(model.util.joinPath(path))];
  return inBox.some(({ x, y }) => context.isPointInPath(outline, x + pathOffset.x, y + pathOffset.y, fillRule));
}
