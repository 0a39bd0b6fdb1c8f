import { Color, type ColorStop } from "fabric";

/** Older designs keep a stop's opacity beside its colour, where nothing would read it. */
export function foldStopOpacity({ opacity, ...stop }: ColorStop & { opacity?: number }): ColorStop {
  if (opacity === undefined || opacity === null || opacity === 1) return stop;
  const colour = new Color(stop.color);
  return { ...stop, color: colour.setAlpha(colour.getAlpha() * opacity).toRgba() };
}
