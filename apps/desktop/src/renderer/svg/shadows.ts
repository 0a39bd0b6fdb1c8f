import { model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

type FabricObject = model.FabricObject;

/** Further than a shadow's blur reaches, as a share of the element's box. */
const BLUR_REACH = 0.3;

/**
 * Shadows fall as on the page: the same way however an element, its groups or its letters are turned and mirrored.
 * In SVG they move with all of that, so each element gets a shadow of its own, counted back.
 */
export function placeShadows(objects: FabricObject[]): Undo {
  const letters = new Map<FabricObject, FabricObject>();
  for (const text of visibleObjects(objects)) if ("letters" in text) for (const letter of text.letters as FabricObject[]) letters.set(letter, text);
  const ids = new Map<FabricObject, string>();
  const idOf = (object: FabricObject) => {
    if (!ids.has(object)) ids.set(object, `shadow-${ids.size}`);
    return ids.get(object)!;
  };
  const { FabricObject: base, Shadow } = model;
  return undoAll([
    override(base.prototype, "getSvgFilter", function (this: FabricObject) {
      return this.shadow ? `filter: url(#${idOf(this)});` : "";
    }),
    override(Shadow.prototype, "toSVG", function (this: model.Shadow, object: FabricObject) {
      return filterOf(this, object, letters.get(object), idOf(object));
    }),
  ]);
}

function filterOf(shadow: model.Shadow, object: FabricObject, text: FabricObject | undefined, id: string): string {
  const { util } = model;
  const { x, y } = shadow.nonScaling ? { x: 1, y: 1 } : (text ?? object).getObjectScaling();
  const [a, b, c, d] = text ? util.multiplyTransformMatrices(text.calcTransformMatrix(), object.calcOwnMatrix()) : object.calcTransformMatrix();
  const way = new model.Point(shadow.offsetX * x, shadow.offsetY * y).transform(util.invertTransform([a, b, c, d, 0, 0]));
  const colour = new model.Color(shadow.color);
  const room = (length: number, way: number) => 100 * (BLUR_REACH + (Math.abs(way) + 1.5 * shadow.blur) / (length || 1));
  const [across, down] = [room(object.width, way.x), room(object.height, way.y)];
  return `<filter id="${id}" x="-${across}%" y="-${down}%" width="${100 + 2 * across}%" height="${100 + 2 * down}%" color-interpolation-filters="sRGB">
<feGaussianBlur in="SourceAlpha" stdDeviation="${shadow.blur / 2}"></feGaussianBlur>
<feOffset dx="${way.x}" dy="${way.y}" result="blurred"></feOffset>
<feFlood flood-color="${colour.toRgb()}" flood-opacity="${colour.getAlpha()}"></feFlood>
<feComposite in2="blurred" operator="in"></feComposite>
<feMerge><feMergeNode></feMergeNode><feMergeNode in="SourceGraphic"></feMergeNode></feMerge>
</filter>
`;
}
