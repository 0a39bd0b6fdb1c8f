import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";

/** Whether a part is a rectangle that stands straight. In drawings, it is a path like all the others. */
export function isBox(part: PageObject): boolean {
  if (!(part instanceof model.Path)) return part.type === "rect";
  const corners = part.path.filter(([letter]) => letter !== "Z").map(([letter, x, y]) => ({ letter, x: Number(x).toFixed(2), y: Number(y).toFixed(2) }));
  const count = (values: string[]) => new Set(values).size;
  const isStraight = corners.every(({ letter }) => letter === "M" || letter === "L") && part.angle === 0;
  return isStraight && count(corners.map(({ x }) => x)) === 2 && count(corners.map(({ y }) => y)) === 2 && count(corners.map(({ x, y }) => `${x} ${y}`)) === 4;
}
