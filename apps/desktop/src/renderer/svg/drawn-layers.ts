import { type Area, canvasOf, drawAlone, type model, type StylePass, stylePasses, withProps } from "@wenucraft/canvas-engine";
import { blends } from "./blend-modes";
import { inPageUnits, isHidden } from "./shadows";

interface Layer {
  drawn: HTMLCanvasElement;
  /** Not a mere shadow or a further outline. */
  isElement: boolean;
}

/** Whether an element blends with shadows or further outlines of its own, which are then to be seen through it. */
export const showsItsLayers = (object: model.FabricObject): boolean => blends(object) && (Boolean(object.shadow) || stylePasses(object).length > 0);

/** All that the page draws of such an element, lowest first. Each layer has to blend with the page by itself: drawn at once, a photo would drown in its own shadow. */
export function drawLayers(object: model.FabricObject, area: Area, scale: number, drawElement = drawAlone): Layer[] {
  const zunStyles = { ...object.zunStyles, strokeLayers: [], shadowLayers: [] };
  return [...stylePasses(object), {}].flatMap((pass: StylePass) =>
    withProps(object, { zunStyles, ...pass }, () => {
      const { shadow } = object;
      // Only a further outline does without a shadow.
      const isElement = pass.shadow !== null;
      const drawn = withProps(object, { shadow: null, dirty: true }, () => (isElement ? drawElement : drawAlone)([object], area, scale));
      const casts = shadow && !isHidden(shadow);
      return [...(casts ? [{ drawn: shadowOf(drawn, inPageUnits(shadow, object), scale), isElement: false }] : []), { drawn, isElement }];
    }),
  );
}

/** What casts the shadow lies beside the surface. */
function shadowOf(drawn: HTMLCanvasElement, { color, blur, offsetX, offsetY }: model.Shadow, scale: number): HTMLCanvasElement {
  const [canvas, ctx] = canvasOf(drawn.width, drawn.height);
  Object.assign(ctx, { shadowColor: color, shadowBlur: blur * scale, shadowOffsetX: offsetX * scale + drawn.width, shadowOffsetY: offsetY * scale });
  ctx.drawImage(drawn, -drawn.width, 0);
  return canvas;
}
