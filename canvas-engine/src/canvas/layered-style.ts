import {
  BaseFabricObject,
  Shadow,
  type ElementStyles,
  type FabricObject,
  type ShadowLayer,
  type StrokeLayer,
} from "../model";
import { fade } from "../objects/fade";
import type { Hook } from "../util/install-once";
import { shadowOffset } from "../util/shadow-offset";
import { withProps } from "../util/with-props";

/** An object, or what stands for one: a record with its styles. */
interface Styled {
  zunStyles?: ElementStyles;
  getRelativeCenterPoint?: FabricObject["getRelativeCenterPoint"];
}

/** Properties under which an object is drawn once more, behind itself. */
export type StylePass = Partial<
  Pick<
    FabricObject,
    "shadow" | "originX" | "originY" | "left" | "top" | "stroke" | "strokeWidth" | "fill" | "paintFirst"
  >
>;

export interface Layers {
  strokes: { color: string; width: number; opacity: number }[];
  shadows: { color: string; blur: number; opacity: number; x: number; y: number }[];
}

/** An element's strokes and shadows beyond its own. */
export function layersOf({ zunStyles }: Styled): Layers {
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

/** The passes that draw an object's layers, lowest first. */
export function stylePasses(object: Styled): StylePass[] {
  const { strokes, shadows } = layersOf(object);
  if (strokes.length + shadows.length === 0) return [];
  const center = object.getRelativeCenterPoint?.();
  return [
    ...shadows.map(({ color, opacity, blur, x, y }) => ({
      shadow: new Shadow({ color: fade(color, opacity), blur, offsetX: x, offsetY: y }),
    })),
    ...strokes
      .sort((a, b) => b.width - a.width)
      .map(({ color, opacity, width }) => ({
        ...(center && { originX: "center", originY: "center", left: center.x, top: center.y } as const),
        stroke: fade(color, opacity),
        strokeWidth: width,
        fill: "rgba(0,0,0,0)",
        paintFirst: "stroke" as const,
        shadow: null,
      })),
  ];
}

export const LayeredStyleHook: Hook = {
  hook() {
    const render = BaseFabricObject.prototype.render;

    BaseFabricObject.prototype.render = function (ctx) {
      const passes = stylePasses(this);
      if (passes.length === 0) return render.call(this, ctx);
      withProps(this, { objectCaching: false }, () => {
        // An object that needs a bitmap all the same, such as a clipped one, has to draw it anew each time.
        const draw = () => {
          this.dirty = true;
          render.call(this, ctx);
        };
        for (const pass of passes) withProps(this, pass, draw);
        draw();
      });
    };
  },
};
