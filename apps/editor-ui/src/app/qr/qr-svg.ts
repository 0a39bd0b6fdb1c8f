import { encode } from "uqr";

export const QR_LEVELS = [
  { level: "L", label: "Low — smallest" },
  { level: "M", label: "Medium" },
  { level: "Q", label: "Quartile" },
  { level: "H", label: "High — survives a logo on top" },
] as const;
/** How much of a code may be lost before it can't be read. */
export type QrLevel = (typeof QR_LEVELS)[number]["level"];

interface QrOptions {
  level?: QrLevel;
  /** Light modules around the code, which scanners need. */
  margin?: number;
  color?: string;
  /** Transparent without one. */
  background?: string;
}

/** The code as a drawing whose dark modules are one path. Fails for a text that no code of this level holds. */
export function qrSvg(text: string, { level = "M", margin = 4, color = "#000000", background }: QrOptions = {}): string {
  // Bytes, not letters: the generator's own encoding of texts leaves ASCII behind.
  const { data, size } = encode([...new TextEncoder().encode(text)], { ecc: level, boostEcc: false, border: 0 });
  const side = size + 2 * margin;
  let path = "";
  for (let row = 0; row < size; row++) {
    for (let column = 0; column < size; column++) {
      const start = column;
      while (data[row]![column]) column++;
      const length = column - start;
      if (length) path += `M${start + margin} ${row + margin}h${length}v1h-${length}z`;
    }
  }
  const ground = background ? `<rect width="${side}" height="${side}" fill="${background}"/>` : "";
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${side * 10}" height="${side * 10}" viewBox="0 0 ${side} ${side}" shape-rendering="crispEdges">${ground}<path d="${path}" fill="${color}"/></svg>`;
}
