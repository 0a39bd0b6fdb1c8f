import { BaseFabricObject, type FabricObject, Group, Shadow } from "../model";
import { isPattern } from "../lib/patterns/pattern";
import { furtherOutline } from "../lib/picture-effects/picture-effects";
import { fade } from "../objects/fade";
import { isBlended } from "../objects/is-blended";
import type { Hook } from "../util/install-once";
import { isPicture } from "../util/kinds";
import { strokeOutward } from "../util/surface";
import { withProps } from "../util/with-props";
import { drawOnce } from "./layered-bitmap";
import { type Layered, layersOf } from "./style-layers";

/** An object, or what stands for one: a record with its styles. */
interface Styled extends Layered {
  type?: string;
  zunElementType?: string;
  getRelativeCenterPoint?: FabricObject["getRelativeCenterPoint"];
}

/** Properties under which an object is drawn once more, behind itself. */
export type StylePass = Partial<
  Pick<
    FabricObject,
    "shadow" | "originX" | "originY" | "left" | "top" | "stroke" | "strokeWidth" | "fill" | "paintFirst" | "zunStyles"
  >
>;

/** The passes that draw an object's layers, lowest first. */
export function stylePasses(object: Styled): StylePass[] {
  const { strokes, shadows } = layersOf(object);
  if (strokes.length + shadows.length === 0) return [];
  const center = object.getRelativeCenterPoint?.();
  const placed = center && ({ originX: "center", originY: "center", left: center.x, top: center.y } as const);
  // A picture has no stroke of its own that would follow its edge.
  const isDrawnByEffects = object.type === "imagePattern" || isPicture(object as Parameters<typeof isPicture>[0]);
  return [
    ...shadows.map(({ color, opacity, blur, x, y }) => ({
      shadow: new Shadow({ color: fade(color, opacity), blur, offsetX: x, offsetY: y }),
    })),
    ...strokes
      .sort((a, b) => b.width - a.width)
      .map(({ color, opacity, width }) =>
        isDrawnByEffects
          ? { ...placed, zunStyles: furtherOutline(color, width, opacity), strokeWidth: 2 * strokeOutward(width), shadow: null }
          : { ...placed, stroke: fade(color, opacity), strokeWidth: width, fill: "rgba(0,0,0,0)", paintFirst: "stroke" as const, shadow: null },
      ),
  ];
}

export const LayeredStyleHook: Hook = {
  hook() {
    const render = BaseFabricObject.prototype.render;

    BaseFabricObject.prototype.render = function (ctx) {
      const passes = stylePasses(this);
      if (passes.length === 0) return render.call(this, ctx);
      const isTile = isPattern(this as FabricObject);
      // Members of a group blend with each other, not with its shadows.
      const objectCaching = this instanceof Group && this.getObjects().some(isBlended);
      drawOnce(this as FabricObject, ctx, (onto) =>
        withProps(this, { objectCaching }, () => {
          // An object that needs a bitmap all the same, such as a clipped one, has to draw it anew each time.
          const draw = () => {
            this.dirty = true;
            render.call(this, onto);
          };
          for (const pass of passes) withProps(this, pass, draw);
          if (!isTile) draw();
        }),
      );
      // The bitmap that all tiles share would blur them: it holds what lies behind.
      if (isTile) render.call(this, ctx);
    };
  },
};
