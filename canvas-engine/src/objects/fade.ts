const HEX = /^#?([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})$/i;
const FUNCTIONAL = /^rgba?\((.*)\)$/i;

/** Applies an opacity to a colour; colours written in other ways (names, three digits) come back unchanged. */
export function fade(color: string, opacity = 1): string {
  if (opacity >= 1) return color;
  const alpha = Math.max(0, opacity);
  const hex = HEX.exec(color.trim());
  if (hex) return rgba(hex.slice(1).map((digits) => parseInt(digits, 16)), alpha);
  const functional = FUNCTIONAL.exec(color.trim());
  if (!functional) return color;
  const [red, green, blue, own = "1"] = functional[1].split(",").map((part) => part.trim());
  return rgba([red, green, blue], Number(own) * alpha);
}

const rgba = (channels: (string | number)[], alpha: number) => `rgba(${[...channels, alpha].join(", ")})`;
