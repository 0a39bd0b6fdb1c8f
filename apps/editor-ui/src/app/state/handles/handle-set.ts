import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../editing/editing";
import { numberOf } from "../editing/element-styles";
import { cornerBox, readCorners, scalesOf } from "../operations/look/corners";
import { isCurved } from "../operations/text/shaping/curves";
import { isOnPath, readTextPath, type TextPathSummary } from "../operations/text/shaping/text-paths";

export interface TransformHandle {
  id: string;
  /** In page units. */
  x: number;
  y: number;
  hint: string;
}

/** The dots by which the form of an element is pulled into shape. */
export interface HandleSet {
  kind: "corner" | "arch" | "circle" | "wave" | "custom";
  centre: model.Point;
  handles: TransformHandle[];
}

/** How far the corner's dot stays from the corner at least, in pixels: there is the frame's own handle. */
const CORNER_FLOOR = 16;
/** On a smaller element it would leave nothing to take hold of. */
const SMALLEST = 2.5 * CORNER_FLOOR;

type Spot = [id: string, x: number, y: number, hint: string];

export function handlesOf(object: PageObject, zoom: number): HandleSet | null {
  if (!object.visible) return null;
  const found = cornerSpot(object, zoom) ?? arcSpot(object) ?? pathSpots(object);
  if (!found) return null;
  // Everything is worked out in the element's own frame, so that it turns and grows with it.
  const matrix = object.calcTransformMatrix();
  const handles = found.spots.map(([id, x, y, hint]) => ({ id, ...plain(new model.Point(x, y).transform(matrix)), hint }));
  return { kind: found.kind, centre: object.getCenterPoint(), handles };
}

const plain = ({ x, y }: model.Point) => ({ x, y });

interface Found {
  kind: HandleSet["kind"];
  spots: Spot[];
}

function cornerSpot(object: PageObject, zoom: number): Found | null {
  const corners = readCorners(object);
  if (!corners || 2 * corners.max * zoom < SMALLEST) return null;
  const { w, h, rx, ry } = cornerBox(object)!;
  const scale = scalesOf(object);
  const inset = (radius: number, side: number, by: number) => Math.min(Math.max(radius * by, CORNER_FLOOR / zoom), (side * by) / 2) / by;
  return { kind: "corner", spots: [["radius", inset(rx, w, scale.x) - w / 2, inset(ry, h, scale.y) - h / 2, "Drag to round the corners"]] };
}

/** Only letters that stand around a circle have a radius to pull at. */
function arcSpot(object: PageObject): Found | null {
  if (!isCurved(object) || !["curved", "arc"].includes(object.effect)) return null;
  const radius = Math.max(1, Number(object.radius) || 50);
  return { kind: "arch", spots: [["curve", 0, object.reverse ? radius : -radius, "Drag to curve"]] };
}

function pathSpots(object: PageObject): Found | null {
  if (!isOnPath(object)) return null;
  const path = readTextPath(object)!;
  if (path.shape === "custom") {
    const zero = zeroOf(object);
    const [x0, y0, x1, y1, x2, y2] = anchorsOf(object, path);
    return {
      kind: "custom",
      spots: [
        ["a0", x0 + zero.x, y0 + zero.y, "Drag the start of the line"],
        ["a1", x1 + zero.x, y1 + zero.y, "Drag the middle of the line"],
        ["a2", x2 + zero.x, y2 + zero.y, "Drag the end of the line"],
      ],
    };
  }
  if (path.shape === "wave") {
    const { half, depth } = waveOf(object, path);
    return { kind: "wave", spots: [["length", half, 0, "Drag to lengthen the wave"], ["height", 0, -depth, "Drag to deepen the wave"]] };
  }
  return { kind: "circle", spots: [["size", 0, -(pageWidthOf(object) * (path.radius || 20)) / 200, "Drag to resize the circle"]] };
}

/** Where a custom line's own coordinates begin: its anchors count from there. */
export const zeroOf = ({ path }: model.TextPath): { x: number; y: number } => ({ x: -(path?.pathOffset.x ?? 0), y: -(path?.pathOffset.y ?? 0) });

type Anchors = [number, number, number, number, number, number];

export function anchorsOf(object: PageObject, { anchors }: TextPathSummary): Anchors {
  if (anchors.length === 6) return anchors as Anchors;
  const half = measuredWidth(object) / 2;
  return [-half, 0, 0, 0, half, 0];
}

export const measuredWidth = (object: PageObject): number => numberOf(object.zunStyles?.["widthOfTextPath"]) || object.width || 100;
export const measuredHeight = (object: PageObject): number => numberOf(object.zunStyles?.["heightOfTextPath"]) || measuredWidth(object);

export const waveOf = (object: PageObject, { waveWidth, waveHeight }: TextPathSummary) => ({
  half: (measuredWidth(object) / 2) * (1 + waveWidth / 100),
  depth: (measuredHeight(object) * waveHeight) / 100,
});

export const pageWidthOf = ({ canvas }: PageObject): number => (canvas as { zun_canvas_width?: number } | undefined)?.zun_canvas_width || canvas?.width || 1;
