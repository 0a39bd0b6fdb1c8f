import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../editing/editing";

/** A rectangle that was drawn as a path, in the path's own units. */
export interface RectOutline {
  x: number;
  y: number;
  w: number;
  h: number;
  /** How wide and how high its corners are; 0 when they are sharp. */
  rx: number;
  ry: number;
}

/** How far a point may lie off the place where a rectangle has it. */
const NEAR = 0.5;
/** What makes a cubic curve a quarter of an ellipse. */
const QUARTER = 0.5522847498;

type Spot = [x: number, y: number];

/** The rectangle that a path draws, or null for any other outline. */
export function outlineOf(object: PageObject): RectOutline | null {
  if (!(object instanceof model.Path) || !(object.width > 0) || !(object.height > 0)) return null;
  const { width: w, height: h, pathOffset, path } = object;
  const box = { x: pathOffset.x - w / 2, y: pathOffset.y - h / 2, w, h, rx: 0, ry: 0 };
  const drawn = path.filter(([letter]) => letter !== "Z");
  const ends = drawn.map((command) => command.slice(-2) as Spot);
  if (path.filter(([letter]) => letter === "M").length !== 1 || path[0]![0] !== "M") return null;
  const curves = drawn.flatMap((command, index) => (command[0] === "C" ? [{ from: ends[index - 1]!, to: ends[index]! }] : []));
  if (curves.length === 0) return drawn.every(([letter]) => letter === "M" || letter === "L") && meetsCorners(ends, box) ? box : null;

  // Four straight sides between four quarters: without the sides it is a capsule or an ellipse.
  const letters = drawn.map(([letter]) => letter).join("");
  if (!["MLCLCLCLC", "MCLCLCLCL", "MCLCLCLC"].includes(letters)) return null;
  const [{ from, to }] = curves as [(typeof curves)[number]];
  const rounded = { ...box, rx: Math.abs(to[0] - from[0]), ry: Math.abs(to[1] - from[1]) };
  return follows(drawn, ends, rounded) ? rounded : null;
}

/** All four, and nothing beside them. */
function meetsCorners(ends: Spot[], { x, y, w, h }: RectOutline): boolean {
  const corners = [[x, y], [x + w, y], [x + w, y + h], [x, y + h]] as Spot[];
  const met = ends.map((end) => corners.findIndex((corner) => isNear(end, corner)));
  return !met.includes(-1) && new Set(met).size === 4;
}

/** Every curve is the quarter that rounds its corner. */
function follows(drawn: model.Path["path"], ends: Spot[], { x, y, w, h, rx, ry }: RectOutline): boolean {
  const corners = [[x, y], [x + w, y], [x + w, y + h], [x, y + h]] as Spot[];
  const rounded = drawn.flatMap((command, index) => {
    if (command[0] !== "C") return [];
    const [from, to] = [ends[index - 1]!, ends[index]!];
    const corner = corners.findIndex((spot) => {
      const [across, down] = [from, to].map((end) => isOnEdge(end, spot, rx, ry));
      return across && down && !isNear(from, to);
    });
    if (corner < 0) return [-1];
    const towards = (end: Spot): Spot => [end[0] + (corners[corner]![0] - end[0]) * QUARTER, end[1] + (corners[corner]![1] - end[1]) * QUARTER];
    const handles = [command.slice(1, 3), command.slice(3, 5)] as Spot[];
    return [isNear(handles[0]!, towards(from)) && isNear(handles[1]!, towards(to)) ? corner : -1];
  });
  return !rounded.includes(-1) && new Set(rounded).size === 4;
}

/** Whether a quarter around that corner begins or ends here. */
const isOnEdge = (end: Spot, [x, y]: Spot, rx: number, ry: number): boolean => {
  const [across, down] = [Math.abs(end[0] - x), Math.abs(end[1] - y)];
  return (Math.abs(across - rx) < NEAR && down < NEAR) || (across < NEAR && Math.abs(down - ry) < NEAR);
};

const isNear = (a: Spot, b: Spot): boolean => Math.abs(a[0] - b[0]) < NEAR && Math.abs(a[1] - b[1]) < NEAR;

/** The path data of a rectangle, clockwise from its top edge. */
export function outlinePath({ x, y, w, h, rx, ry }: RectOutline): string {
  const [left, top, right, bottom] = [x, y, x + w, y + h];
  if (!(rx > 0 && ry > 0)) return `M ${n(left)} ${n(top)} H ${n(right)} V ${n(bottom)} H ${n(left)} Z`;
  const arc = (toX: number, toY: number) => `A ${n(rx)} ${n(ry)} 0 0 1 ${n(toX)} ${n(toY)}`;
  return [
    `M ${n(left + rx)} ${n(top)} H ${n(right - rx)} ${arc(right, top + ry)} V ${n(bottom - ry)} ${arc(right - rx, bottom)}`,
    `H ${n(left + rx)} ${arc(left, bottom - ry)} V ${n(top + ry)} ${arc(left + rx, top)} Z`,
  ].join(" ");
}

/** To three places; adding 0 turns -0 into 0. */
const n = (value: number): string => String(Math.round(value * 1000) / 1000 + 0);
