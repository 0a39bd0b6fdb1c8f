/** The red, green and blue that every program takes for granted, as profiles write them. */
const USUAL = { rXYZ: [0.436, 0.2225, 0.0139], gXYZ: [0.3851, 0.7169, 0.0971], bXYZ: [0.1431, 0.0606, 0.7141] };

/** Whether a colour profile tells nothing new, whatever it is called. */
export const hasUsualColours = (profile: Buffer): boolean =>
  Object.entries(USUAL).every(([tag, usual]) => {
    const own = colourIn(profile, tag);
    return usual.every((value, axis) => Math.abs((own[axis] ?? 0) - value) < 0.005);
  });

/** Empty where there is none, as in profiles of greys. */
function colourIn(profile: Buffer, tag: string): number[] {
  const entry = profile.indexOf(tag, 0, "latin1");
  const at = entry < 0 || entry + 8 > profile.length ? profile.length : profile.readUInt32BE(entry + 4);
  return at + 20 > profile.length ? [] : [8, 12, 16].map((value) => profile.readInt32BE(at + value) / 65_536);
}
