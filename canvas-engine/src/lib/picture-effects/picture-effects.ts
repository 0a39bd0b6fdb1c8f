import type { ElementStyles } from "../../model";
import { isColour } from "../../util/colour";
import { isPicture } from "../../util/kinds";

export interface GradientEffect {
  style: string;
  start: string;
  middle: string;
  end: string;
  angle: number;
  opacity: number;
}

export interface OutlineEffect {
  width: number;
  color: string;
  /** Left out while it is 1. */
  opacity?: number;
  /** Drawn without the picture, which follows. */
  alone?: true;
}

export interface PictureEffects {
  gradient: GradientEffect | null;
  stroke: OutlineEffect | null;
}

/** The effects that a picture or a shape is drawn with, or null when there are none. */
export const pictureEffects = (object: Parameters<typeof isPicture>[0] & { zunStyles?: ElementStyles }): PictureEffects | null =>
  isPicture(object) ? effectsOf(object?.zunStyles) : null;

/** The effects that style settings ask for. */
export function effectsOf(styles?: ElementStyles): PictureEffects | null {
  if (!styles || Array.isArray(styles)) return null;
  const gradient = gradientOf(styles);
  const stroke = outlineOf(styles);
  return gradient || stroke ? { gradient, stroke } : null;
}

function gradientOf(styles: ElementStyles): GradientEffect | null {
  if (styles.gradientChecked !== true) return null;
  return {
    style: styles.gradientStyle || "linear",
    start: colourOr("#000000", styles.gradientStartColor),
    middle: colourOr("#ff0000", styles.gradientMiddleColor),
    end: colourOr("#ffffff", styles.gradientEndColor),
    angle: numberOr(0, styles.gradientAngle),
    opacity: share(styles.gradientOpacity),
  };
}

function outlineOf(styles: ElementStyles): OutlineEffect | null {
  const width = numberOr(0, styles.strokeValue);
  if (styles.strokeChecked !== true || width <= 0) return null;
  const opacity = share(styles.strokeOpacity);
  return {
    width,
    color: colourOr("#000000", styles.strokeColor),
    ...(opacity < 1 && { opacity }),
    ...(styles["outlineAlone"] === true && { alone: true }),
  };
}

/** Style settings of a further outline: it follows the picture's edge as the first one does. */
export const furtherOutline = (color: string, width: number, opacity: number): ElementStyles => ({
  strokeChecked: true,
  strokeColor: color,
  strokeValue: width,
  strokeOpacity: opacity,
  outlineAlone: true,
});

const share = (opacity: unknown) => Math.min(1, Math.max(0, numberOr(1, opacity)));

/** A gradient refuses a colour that it can't read, and the whole page would stay undrawn. */
const colourOr = (fallback: string, value?: string) => (isColour(value) ? value : fallback);

/** Stored numbers may be texts. */
function numberOr(fallback: number, value: unknown): number {
  const number = value === null || value === "" ? NaN : Number(value);
  return Number.isFinite(number) ? number : fallback;
}
