/** Makers of regular outlines in a box of 100 × 100, as path data. */

export const round2 = (value: number): number => Math.round(value * 100) / 100 + 0;

/** The point at an angle, in degrees from the right and clockwise, and a distance from a centre. */
const at = (angle: number, distance: number, cx = 50, cy = 50): string => {
  const turn = (angle * Math.PI) / 180;
  return `${round2(cx + distance * Math.cos(turn))} ${round2(cy + distance * Math.sin(turn))}`;
};

const closed = (points: string[]): string => `M ${points.join(" L ")} Z`;

export const circle = (r: number, cx = 50, cy = 50): string =>
  `M ${cx - r} ${cy} a ${r} ${r} 0 1 0 ${2 * r} 0 a ${r} ${r} 0 1 0 ${-2 * r} 0 Z`;

/** A ring, for filling by the even-odd rule. */
export const annulus = (outer: number, inner: number): string =>
  `${circle(outer)} M ${50 - inner} 50 a ${inner} ${inner} 0 1 1 ${2 * inner} 0 a ${inner} ${inner} 0 1 1 ${-2 * inner} 0 Z`;

export const polygon = (sides: number, radius = 48, cx = 50, cy = 50, turn = -90): string =>
  closed(Array.from({ length: sides }, (_, i) => at(turn + (360 * i) / sides, radius, cx, cy)));

export const star = (points: number, inner = 0.4, radius = 48, cx = 50, cy = 50): string =>
  closed(Array.from({ length: 2 * points }, (_, i) => at(-90 + (180 * i) / points, i % 2 ? radius * inner : radius, cx, cy)));

/** A disc whose rays stand free of it. */
export function sun(rays = 12): string {
  const halfWidth = (0.13 * 180) / Math.PI;
  const ray = (angle: number) => ` M ${at(angle - halfWidth, 30)} L ${at(angle, 48)} L ${at(angle + halfWidth, 30)} Z`;
  return circle(26) + Array.from({ length: rays }, (_, i) => ray((360 * i) / rays)).join("");
}
