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
/** The same for small corners, as a share of their radius. */
const NEAR_ARC = 0.2;

type Spot = [x: number, y: number];

/** The rectangle that a path draws, or null for any other outline. */
export function outlineOf(object: PageObject): RectOutline | null {
  if (!(object instanceof model.Path) || !(object.width > 0) || !(object.height > 0)) return null;
  const { width: w, height: h, pathOffset, path } = object;
  const box = { x: pathOffset.x - w / 2, y: pathOffset.y - h / 2, w, h, rx: 0, ry: 0 };
  const drawn = path.filter(([letter]) => letter !== "Z");
  if (path.filter(([letter]) => letter === "M").length !== 1 || path[0]![0] !== "M") return null;
  const bends = bendsOf(drawn);
  if (bends.length === 0) return drawn.every(([letter]) => letter === "M" || letter === "L") && meetsCorners(drawn.map(endOf), box) ? box : null;

  // Four straight sides between four quarters: without the sides it is a capsule or an ellipse.
  const letters = drawn.map(([letter]) => letter).join("").replace(/C+/g, "C");
  if (!["MLCLCLCLC", "MCLCLCLCL", "MCLCLCLC"].includes(letters)) return null;
  const [rx, ry] = spanOf(bends[0]!);
  const rounded = { ...box, rx, ry };
  return roundsCorners(bends, rounded) ? rounded : null;
}

const endOf = (command: readonly unknown[]) => command.slice(-2) as Spot;
const cornersOf = ({ x, y, w, h }: RectOutline): Spot[] => [[x, y], [x + w, y], [x + w, y + h], [x, y + h]];

/** All four, and nothing beside them. */
function meetsCorners(ends: Spot[], box: RectOutline): boolean {
  const met = ends.map((end) => cornersOf(box).findIndex((corner) => isNear(end, corner)));
  return !met.includes(-1) && new Set(met).size === 4;
}

/** Points along each bend from one straight side to the next. One arc becomes one curve or two, by how its length was rounded. */
function bendsOf(drawn: model.Path["path"]): Spot[][] {
  const bends: Spot[][] = [];
  drawn.forEach((command, index) => {
    if (command[0] !== "C") return;
    const start = endOf(drawn[index - 1]!);
    if (drawn[index - 1]![0] !== "C") bends.push([start]);
    bends.at(-1)!.push(...[0.25, 0.5, 0.75, 1].map((share) => pointAt(start, command, share)));
  });
  return bends;
}

function pointAt(start: Spot, [, x1, y1, x2, y2, x, y]: readonly ["C", ...number[]], t: number): Spot {
  const at = (a: number, b: number, c: number, d: number) => (1 - t) ** 3 * a + 3 * (1 - t) ** 2 * t * b + 3 * (1 - t) * t ** 2 * c + t ** 3 * d;
  return [at(start[0], x1!, x2!, x!), at(start[1], y1!, y2!, y!)];
}

const spanOf = (bend: Spot[]): Spot => [Math.abs(bend.at(-1)![0] - bend[0]![0]), Math.abs(bend.at(-1)![1] - bend[0]![1])];

/** Each bend is the quarter of an ellipse that rounds a corner of its own. */
function roundsCorners(bends: Spot[][], box: RectOutline): boolean {
  const { x, y, rx, ry } = box;
  const most = Math.min(NEAR_ARC, NEAR / Math.max(rx, ry));
  const rounded = bends.map((bend) =>
    cornersOf(box).findIndex(([cornerX, cornerY]) =>
      bend.every((spot) => {
        // From the middle of the arc towards the corner, in radii.
        const across = 1 - (cornerX > x ? cornerX - spot[0] : spot[0] - cornerX) / rx;
        const along = 1 - (cornerY > y ? cornerY - spot[1] : spot[1] - cornerY) / ry;
        return Math.min(across, along) > -most && Math.abs(Math.hypot(across, along) - 1) < most;
      }),
    ),
  );
  return !rounded.includes(-1) && new Set(rounded).size === 4 && bends.every((bend) => isNear(spanOf(bend), [rx, ry]));
}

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
