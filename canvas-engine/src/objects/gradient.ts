import { type FabricObject, Gradient, type ElementStyles, TextPath } from "../model";
import { fade } from "./fade";
import { MathCanvas } from "./math-canvas";

declare module "../model" {
  interface BaseFabricObject {
    /** Fills the object with the gradient of its style settings, when it has one. */
    zunUpdateGradient(): void;
  }
}

export const gradientOperations = {
  zunUpdateGradient(this: FabricObject) {
    const styles = this.zunStyles;
    if (styles?.gradientChecked) this.set("fill", makeGradient(styles, boxOf(this)));
  },
};

/** What a gradient runs across, from the object's top-left corner. Letters on a path stand beyond its box, which may have no height. */
function boxOf(object: FabricObject) {
  const { width, height } = object;
  if (!(object instanceof TextPath)) return { left: 0, top: 0, width, height };
  const { left, top, right, bottom } = object.lettersBox;
  return { left: left + width / 2, top: top + height / 2, width: right - left, height: bottom - top };
}

function makeGradient(styles: ElementStyles, { left, top, width, height }: ReturnType<typeof boxOf>) {
  const { gradientStyle = "linear", gradientAngle = 0 } = styles;
  const colorStops = gradientColours(styles);
  if (gradientStyle.startsWith("linear")) {
    const { x1, y1, x2, y2 } = MathCanvas.getLinePositionsByAngle(gradientAngle, width, height);
    return new Gradient({ type: "linear", coords: { x1: left + x1, y1: top + y1, x2: left + x2, y2: top + y2 }, colorStops });
  }
  const [x, y] = [left + width / 2, top + height / 2];
  const coords = { x1: x, y1: y, r1: width, x2: x, y2: y, r2: (gradientAngle * width) / 360 };
  return new Gradient({ type: "radial", coords, colorStops });
}

function gradientColours(styles: ElementStyles) {
  const stops = usableStops(styles.gradientStops);
  if (stops.length >= 2) return spreadStops(stops);
  const { gradientStartColor = "#000000", gradientMiddleColor = "#ff0000", gradientEndColor = "#ffffff" } = styles;
  return [
    { offset: 0, color: gradientStartColor },
    ...(styles.gradientStyle === "linear_3_colors" ? [{ offset: 0.5, color: gradientMiddleColor }] : []),
    { offset: 1, color: gradientEndColor },
  ];
}

const usableStops = (stops: ElementStyles["gradientStops"]) =>
  (Array.isArray(stops) ? stops : [])
    .filter((stop) => typeof stop?.color === "string")
    .map(({ pos, color, opacity }) => ({ offset: Math.min(1, Math.max(0, (pos ?? 0) / 100)), color: fade(color, opacity ?? 1) }))
    .sort((a, b) => a.offset - b.offset);

/** Stops at one place are moved apart a little: the colour changes there at once. Only the last one at the end counts. */
function spreadStops(stops: ReturnType<typeof usableStops>) {
  const spread = new Map<number, string>();
  let previous = -1;
  for (const { offset, color } of stops) {
    previous = offset > previous ? offset : Math.min(1, previous + 0.0001);
    spread.set(previous, color);
  }
  return Array.from(spread, ([offset, color]) => ({ offset, color }));
}
