import type { PathCommand } from "fontkit";

type Point = [x: number, y: number];

/** At sharper corners, tips would run far out. */
const SHARPEST = 0.25;

/** A letter's outline with every point moved out by `reach`: so the page makes letters bold where their font isn't. */
export function emboldened(commands: PathCommand[], reach: number): PathCommand[] {
  const contours: Point[][] = [];
  const pieces = commands.map(({ command, args }) => {
    if (command === "moveTo") contours.push([]);
    const points = args.flatMap((x, i): Point[] => (i % 2 === 0 ? [[x, args[i + 1]!]] : []));
    contours.at(-1)?.push(...points);
    return { points, contour: contours.at(-1) ?? [] };
  });
  // Some fonts go round their letters one way, others the other way.
  const way = Math.sign(contours.reduce((sum, contour) => sum + areaOf(contour), 0));
  const moved = new Map(contours.flatMap((contour) => contour.map((point, at) => [point, movedOut(contour, at, way * reach)])));
  // A hole that closes turns inside out: nobody sees it, but a machine would cut it into the letter.
  const closed = new Set(contours.filter((contour) => areaOf(contour) * areaOf(contour.map((point) => moved.get(point)!)) < 0));
  return commands.flatMap(({ command }, i) => {
    const { points, contour } = pieces[i]!;
    return closed.has(contour) ? [] : [{ command, args: points.flatMap((point) => moved.get(point)!) }];
  });
}

const areaOf = (contour: Point[]) => contour.reduce((sum, [x, y], i) => sum + contour.at(i - 1)![0] * y - x * contour.at(i - 1)![1], 0);

function movedOut(contour: Point[], at: number, reach: number): Point {
  const [x, y] = contour[at]!;
  const [before, after] = [neighbour(contour, at, -1), neighbour(contour, at, 1)];
  const [fromX, fromY] = directionOf(x - before[0], y - before[1]);
  const [toX, toY] = directionOf(after[0] - x, after[1] - y);
  const share = reach / Math.max(SHARPEST, 1 + fromX * toX + fromY * toY);
  return [x + (fromY + toY) * share, y - (fromX + toX) * share];
}

/** The next point that lies elsewhere: outlines end where they began. */
function neighbour(contour: Point[], at: number, step: 1 | -1): Point {
  const isHere = ([x, y]: Point) => x === contour[at]![0] && y === contour[at]![1];
  let next = at;
  do next = (next + step + contour.length) % contour.length;
  while (next !== at && isHere(contour[next]!));
  return contour[next]!;
}

function directionOf(x: number, y: number): Point {
  const length = Math.hypot(x, y) || 1;
  return [x / length, y / length];
}
