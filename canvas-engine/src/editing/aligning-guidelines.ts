import type { Canvas, FabricObject, XY } from "../model";
import { seenBox } from "../objects/seen-box";
import { drawGuideLines, isNear, onPixel, snapTo, uncoversPage, type GuideLine } from "./guide-lines";
import { PATH_DISPLAY } from "./path-display";

const COLOR = "rgb(0,255,0)";
/** How far a line runs past the objects it joins. */
const OVERHANG = 5;

type Axis = "x" | "y";

interface Box {
  center: XY;
  size: XY;
}

interface Match {
  /** Where the centre of the dragged object comes to lie. */
  center: XY;
  line: GuideLine;
}

/** A dragged object snaps to the centres and edges of others, and lines show which. */
export function initAligningGuidelines(canvas: Canvas) {
  let lines: Record<Axis, GuideLine[]> = { x: [], y: [] };

  canvas.on("object:moving", ({ target }) => {
    if (!canvas._currentTransform) return;
    const moving = boxOf(target);
    const others = canvas.getObjects().reverse().filter((object) => isSnapTarget(object, target)).map(boxOf);
    const matches = others.flatMap((other) => [
      ...matchesAlong("x", other, moving).map((match) => ({ axis: "x" as const, ...match })),
      ...matchesAlong("y", other, moving).map((match) => ({ axis: "y" as const, ...match })),
    ]).filter(({ axis, center }) => !uncoversPage(canvas, axis, moving.size[axis], moving.center[axis], center[axis]));
    for (const axis of ["x", "y"] as const) {
      const found = matches.filter((match) => match.axis === axis).map(({ line }) => line);
      lines[axis] = found.length > 0 ? [...lines[axis], ...found] : [];
    }
    const last = matches.at(-1);
    if (last) snapTo(canvas, target, moving.center, last.center);
  });

  canvas.on("after:render", () => {
    drawGuideLines(canvas, [...lines.x, ...lines.y], COLOR);
    lines = { x: [], y: [] };
  });

  canvas.on("mouse:up", () => {
    lines = { x: [], y: [] };
  });
}

const isSnapTarget = (object: FabricObject, moving: FabricObject) =>
  object.visible &&
  !object.locked &&
  object !== moving &&
  object.group !== moving &&
  object.id !== PATH_DISPLAY &&
  (!object.zunFlowObjectId || object.zunFlowObjectId !== moving.id);

function boxOf(object: FabricObject): Box {
  const { left, top, width, height } = seenBox(object);
  return { center: { x: left + width / 2, y: top + height / 2 }, size: { x: width, y: height } };
}

/** Compares the centres, then the near and the far edges of two boxes along an axis. */
function matchesAlong(axis: Axis, other: Box, moving: Box): Match[] {
  const across = axis === "x" ? "y" : "x";
  const edge = (box: Box, side: number) => box.center[axis] + (side * box.size[axis]) / 2;
  return [0, -1, 1]
    .filter((side) => isNear(edge(other, side), edge(moving, side)))
    .map((side) => {
      const at = edge(other, side);
      const isBefore = other.center[across] < moving.center[across];
      const outwards = (box: Box, direction: number) =>
        box.center[across] + direction * (box.size[across] / 2 + OVERHANG);
      const place = (along: number, other: number) => (axis === "x" ? { x: along, y: other } : { x: other, y: along });
      return {
        center: place(at - (side * moving.size[axis]) / 2, moving.center[across]),
        line: {
          from: place(onPixel(at), outwards(other, isBefore ? -1 : 1)),
          to: place(onPixel(at), outwards(moving, isBefore ? 1 : -1)),
        },
      };
    });
}
