import { Pattern } from "fabric";

/** A fill whose picture can't be read: it paints nothing, and is written back as it was stored. */
export function keptPattern(record: Record<string, unknown>): Pattern {
  const source = document.createElement("canvas");
  source.width = source.height = 1;
  const pattern = new Pattern({ source, repeat: "repeat" });
  pattern.toObject = () => structuredClone(record) as ReturnType<Pattern["toObject"]>;
  return pattern;
}
