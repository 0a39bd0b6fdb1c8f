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
  const grounds = painted.filter((part, index) => carriesWords(part, painted.slice(index + 1)));
  // What has a ground's colour belongs to it, such as the tip of a speech bubble.
  const isOfGround = (part: PageObject) => !hasWords(part) && grounds.some((ground) => !areSeveral([...coloursOf(ground), ...coloursOf(part)]));
  const coloured = grounds.length > 0 ? painted.filter((part) => !isOfGround(part) && !grounds.includes(part)) : painted.slice(coversAll(painted[0], group) ? 1 : 0);
  return coloured.length > 0 ? coloured : painted;
}

const hasWords = (part: PageObject) => withMembers([part]).some(isText);

/** A group's size is a sum of fractions, and may be a hair more than that of its ground. */
const coversAll = (part: PageObject | undefined, group: model.Group) =>
  part && isBox(part) && part.getScaledWidth() > group.width - 0.5 && part.getScaledHeight() > group.height - 0.5;

/** Words within a ring don't stand on it. */
function carriesWords(part: PageObject, above: PageObject[]): boolean {
  const words = withMembers(above).filter(isText);
  return words.length > 0 && !hasWords(part) && shapesIn(part).some((shape) => words.some((text) => isPaintedAt(shape, text.getCenterPoint())));
}

const shapesIn = (part: PageObject): PageObject[] => (part instanceof model.Group ? part.getObjects().flatMap(shapesIn) : [part]);

function isPaintedAt(shape: PageObject, point: model.Point): boolean {
  if (!paintOf(shape) || paintOf(shape) === "none") return false;
  const { x, y } = point.transform(model.util.invertTransform(shape.calcTransformMatrix()));
  if (Math.abs(x) > shape.width / 2 || Math.abs(y) > shape.height / 2) return false;
  if (!(shape instanceof model.Path)) return true;
  const { path, pathOffset, fillRule } = shape;
  return new OffscreenCanvas(1, 1).getContext("2d")!.isPointInPath(new Path2D(model.util.joinPath(path)), x + pathOffset.x, y + pathOffset.y, fillRule);
}
