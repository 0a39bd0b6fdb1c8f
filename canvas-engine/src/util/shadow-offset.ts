interface Offset {
  x?: unknown;
  y?: unknown;
  angle?: number;
  distance?: number;
}

/** Where a shadow layer stands: by its `x` and `y`, or else by its angle and distance. */
export function shadowOffset({ x, y, angle = 0, distance = 0 }: Offset): { x: number; y: number } {
  if (typeof x === "number" || typeof y === "number") return { x: Number(x ?? 0), y: Number(y ?? 0) };
  const radians = (angle * Math.PI) / 180;
  // Adding 0 turns a rounded -0 into 0.
  return { x: Math.round(Math.cos(radians) * distance) + 0, y: Math.round(Math.sin(radians) * distance) + 0 };
}
