import { Color, type ColorStop } from "fabric";
import { isColour } from "../util/colour";

/** Older designs keep a stop's opacity beside its colour, where nothing would read it. */
export function foldStopOpacity({ opacity, ...stop }: ColorStop & { opacity?: number }): ColorStop {
  if (opacity === undefined || opacity === null || opacity === 1 || !isColour(stop.color)) return stop;
  const colour = new Color(stop.color);
  return { ...stop, color: colour.setAlpha(colour.getAlpha() * opacity).toRgba() };
}
