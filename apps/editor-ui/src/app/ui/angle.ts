/** The same direction within a slider's range: 270° is -90° between -180 and 180. */
export function angleWithin(least: number, most: number, degrees: number): number {
  if (degrees >= least && degrees <= most) return degrees;
  return ((((degrees - least) % 360) + 360) % 360) + least;
}
