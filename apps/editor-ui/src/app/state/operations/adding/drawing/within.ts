import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { isBox } from "./box";

/** Less than anybody sees, in a drawing of a hundred units. */
export const HAIR = 0.5;

/** The parts as far as they lie within the outline, as one part with a box that is no larger. */
export function within(outline: PageObject, parts: PageObject[]): PageObject[] {
  const seen = outline.getBoundingRect();
  const reached = parts.filter((part) => overlap(part.getBoundingRect(), seen));
  if (reached.length === 0) return [];
  const all = model.util.makeBoundingBoxFromPoints(reached.flatMap((part) => part.getCoords()));
  const { left, top, width, height } = overlap(all, seen)!;
  // Most clip paths are the drawing's own frame, and cut nothing.
  if (isBox(outline) && all.width - width < HAIR && all.height - height < HAIR) return reached;
  const group = new model.Group(reached);
  const middle = new model.Point(left + width / 2, top + height / 2);
  const by = group.getCenterPoint().subtract(middle);
  for (const part of reached) part.set({ left: part.left + by.x, top: part.top + by.y });
  // What cuts a group has its place from the group's middle.
  outline.setPositionByOrigin(outline.getCenterPoint().subtract(middle), "center", "center");
  group.set({ width, height, clipPath: outline });
  group.setPositionByOrigin(middle, "center", "center");
  group.setCoords();
  return [group];
}

export type Box = Pick<DOMRect, "left" | "top" | "width" | "height">;

export function overlap(a: Box, b: Box): Box | null {
  const [left, top] = [Math.max(a.left, b.left), Math.max(a.top, b.top)];
  const width = Math.min(a.left + a.width, b.left + b.width) - left;
  const height = Math.min(a.top + a.height, b.top + b.height) - top;
  return width <= 0 || height <= 0 ? null : { left, top, width, height };
}
