/** Canvas composite operations as people know them, in the order of the list. */
const entry = (op: GlobalCompositeOperation, label: string) => ({ op, label });
const named = (op: GlobalCompositeOperation) => entry(op, op.charAt(0).toUpperCase() + op.slice(1).replaceAll("-", " "));

export const BLEND_GROUPS = [
  { label: "Normal", modes: [entry("source-over", "Normal")] },
  { label: "Darken", modes: [named("darken"), named("multiply"), named("color-burn")] },
  { label: "Lighten", modes: [named("lighten"), named("screen"), named("color-dodge"), entry("lighter", "Add (linear dodge)")] },
  { label: "Contrast", modes: [named("overlay"), named("soft-light"), named("hard-light")] },
  { label: "Difference", modes: [named("difference"), named("exclusion")] },
  { label: "Colour", modes: [named("hue"), named("saturation"), named("color"), named("luminosity")] },
  {
    label: "Masking (advanced)",
    modes: ["source-in", "source-out", "source-atop", "destination-over", "destination-in", "destination-out", "destination-atop", "copy", "xor"].map((op) => named(op as GlobalCompositeOperation)),
  },
];

export const BLEND_MODES = BLEND_GROUPS.flatMap((group) => group.modes);
