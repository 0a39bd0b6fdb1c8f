import type { ElementStyles, ShadowLayer, StrokeLayer } from "../model";
import { shadowOffset } from "../util/shadow-offset";

export interface Layered {
  zunStyles?: ElementStyles;
}

export interface Layers {
  strokes: { color: string; width: number; opacity: number }[];
  shadows: { color: string; blur: number; opacity: number; x: number; y: number }[];
}

/** An element's strokes and shadows beyond its own. */
export function layersOf({ zunStyles }: Layered): Layers {
  return {
    strokes: counting<StrokeLayer>(zunStyles?.strokeLayers)
      .map(({ color, width, opacity }) => ({ color: color ?? "#000000", width: width ?? 0, opacity: opacity ?? 1 }))
      .filter(({ width }) => width > 0),
    shadows: counting<ShadowLayer>(zunStyles?.shadowLayers).map((layer) => {
      const { color, blur, opacity } = layer;
      return { color: color ?? "#000000", blur: blur ?? 0, opacity: opacity ?? 1, ...shadowOffset(layer) };
    }),
  };
}

const counting = <T extends { enabled?: boolean }>(layers: unknown): T[] =>
  Array.isArray(layers) ? (layers as (T | null | undefined)[]).filter((layer): layer is T => !!layer && layer.enabled !== false) : [];
