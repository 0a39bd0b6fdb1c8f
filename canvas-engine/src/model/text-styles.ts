import { util, type TextStyle } from "fabric";

type Line = Record<string, object>;
type Range = { start: number; end: number; style: object };

/** How a text is stored whose letters have given up their styles. */
export const noTextStyles = () => [] as unknown as TextStyle;

/** Reads character styles in each form that designs hold: a map of lines, a list of lines, a list of ranges. */
export function readTextStyles(styles: unknown, text: string): TextStyle {
  if (Array.isArray(styles) && styles.length === 0) return noTextStyles();
  if (!Array.isArray(styles)) return util.stylesFromArray((styles ?? {}) as TextStyle, text);
  if (styles.some(isRange)) return util.stylesFromArray(styles, text);
  const lines = styles.map((line, index) => [index, { ...line }] as [number, Line]);
  return Object.fromEntries(lines.filter(([, line]) => Object.keys(line).length > 0)) as TextStyle;
}

const isRange = (entry: Range | Line | null) => typeof entry?.["start"] === "number" && "style" in entry;

/** Copies the styles as designs store them: a map of lines, each a map of characters. */
export function writeTextStyles(styles: TextStyle): TextStyle {
  const lines: TextStyle = {};
  for (const line in styles) {
    const characters: TextStyle[number] = (lines[line] = {});
    for (const index in styles[line]) characters[index] = { ...styles[line][index] };
  }
  return Array.isArray(styles) && Object.keys(lines).length === 0 ? noTextStyles() : lines;
}
