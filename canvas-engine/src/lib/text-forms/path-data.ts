/** The line that a text runs along. Lengths are in the text's own units. */
export interface TextPathOption {
  /** "circle", "wave" or "custom". */
  type: string;
  /** Which part of the letters sits on the line. */
  pathAlign?: string;
  /** A circle's, in percent of the page's width. */
  pathRadius?: number;
  /** The text's own width when it was put on the line. */
  widthOfTextPath?: number;
  /** What a wave is longer by, in percent. */
  pathWidthRadius?: number;
  heightOfTextPath?: number;
  /** How high a wave rises, in percent; below 0 it dips first. */
  pathHeightRadius?: number;
  /** Start, middle and end of a custom line, each x and y. */
  pathAnchors?: number[];
}

/** The line as path data around its own zero point. */
export function pathData(pageWidth: number, option: TextPathOption): string {
  if (option.type === "circle") return circle((pageWidth * (option.pathRadius ?? 0)) / 100);
  if (option.type === "wave") return wave(option);
  return option.type === "custom" ? bent(option) : "";
}

/** What makes a cubic curve a quarter of a circle. */
const QUARTER = 0.5522847498;

/** Clockwise from the bottom, in four quarters. */
function circle(r: number): string {
  const k = (sign: number) => (sign * r * QUARTER).toFixed(5);
  const [K, K_] = [k(1), k(-1)];
  const [R, R_] = [r, -r].map(String);
  return `M0,${R} C${K_},${R} ${R_},${K} ${R_},0 ${R_},${K_} ${K_},${R_} 0,${R_} ${K},${R_} ${R},${K_} ${R},0 ${R},${K} ${K},${R} 0,${R}`;
}

function wave({ widthOfTextPath = 0, pathWidthRadius = 0, heightOfTextPath = 0, pathHeightRadius = 0 }: TextPathOption): string {
  const h = (widthOfTextPath / 2) * (1 + pathWidthRadius / 100);
  const v = (heightOfTextPath * pathHeightRadius) / 100;
  return `M ${-h} 0 C ${-h / 2} ${-v} ${-h / 2} ${-v} 0 0 C ${h / 2} ${v} ${h / 2} ${v} ${h} 0`;
}

/** Through all three anchors; straight without them. */
function bent({ pathAnchors = [], widthOfTextPath = 0 }: TextPathOption): string {
  if (pathAnchors.length < 6) return `M ${-widthOfTextPath / 2} 0 Q 0 0 ${widthOfTextPath / 2} 0`;
  const [x0, y0, x1, y1, x2, y2] = pathAnchors as [number, number, number, number, number, number];
  return `M ${x0} ${y0} Q ${2 * x1 - (x0 + x2) / 2} ${2 * y1 - (y0 + y2) / 2} ${x2} ${y2}`;
}
