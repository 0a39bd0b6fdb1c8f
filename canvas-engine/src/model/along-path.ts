import { type Path, Point, util } from "fabric";

type Track = Pick<Path, "path" | "segmentsInfo">;

/** Two ends this close together are one. */
const NEAR = 0.5;

/**
 * Where something stands that has gone so far along a path, and how far it is turned there.
 * A closed path goes round and round; an open one runs on straight beyond its ends.
 */
export function pointAlong(track: Track, distance: number): { x: number; y: number; angle: number } {
  const segments = track.segmentsInfo!;
  const [start, end] = [segments[0]!, segments.at(-1)!];
  const total = end.length;
  if (!(total > 0)) return { x: start.x + distance, y: start.y, angle: 0 };
  const isClosed = Math.hypot(start.x - end.x, start.y - end.y) < NEAR;
  const at = isClosed ? ((distance % total) + total) % total : distance;
  if (at <= 0) return beyond(start, at, angleAt(track, Math.min(NEAR, total / 2)));
  if (at >= total) return beyond(end, at - total, angleAt(track, total - Math.min(NEAR, total / 2)));
  return util.getPointOnPath(track.path, at, segments)!;
}

const angleAt = ({ path, segmentsInfo }: Track, distance: number) => util.getPointOnPath(path, distance, segmentsInfo)!.angle;

function beyond(end: { x: number; y: number }, distance: number, angle: number) {
  const { x, y } = new Point(distance, 0).rotate(angle).add(end);
  return { x, y, angle };
}
