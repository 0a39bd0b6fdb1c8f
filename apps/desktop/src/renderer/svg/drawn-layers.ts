import { type Area, blendsAlone, canvasOf, drawAlone, type model, stylePasses, withProps } from "@wenucraft/canvas-engine";
import { blends } from "./blend-modes";
import { inPageUnits, isHidden } from "./shadows";

/** Whether an element blends with shadows or further outlines of its own, which are then to be seen through it. */
export const showsItsLayers = (object: model.FabricObject): boolean => blends(object) && (Boolean(object.shadow) || stylePasses(object).length > 0);

/** Whether each of them has to blend with the page by itself: drawn at once, a photo would drown in its own shadow. */
export const isLayered = (object: model.FabricObject): boolean => showsItsLayers(object) && !blendsAlone(object);

/** All that the page draws of such an element, one by one, lowest first. */
export function drawLayers(object: model.FabricObject, area: Area, scale: number): HTMLCanvasElement[] {
  const zunStyles = { ...object.zunStyles, strokeLayers: [], shadowLayers: [] };
  return [...stylePasses(object), {}].flatMap((pass) =>
    withProps(object, { zunStyles, ...pass }, () => {
      const { shadow } = object;
      const drawn = withProps(object, { shadow: null, dirty: true }, () => drawAlone([object], area, scale));
      return shadow && !isHidden(shadow) ? [shadowOf(drawn, inPageUnits(shadow, object), scale), drawn] : [drawn];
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
