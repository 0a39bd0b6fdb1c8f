import { type model, withProps } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

type FabricObject = model.FabricObject;

/**
 * Strokes that keep their width however far an element is scaled. SVG has such strokes too, but counts their width in
 * pixels of the screen: `pixels` of them stand for a page unit. Only an uneven scale needs them.
 */
export const keepStrokeWidths = (objects: FabricObject[], pixels: number): Undo =>
  undoAll(visibleObjects(objects).filter(hasUniformStroke).map((object) => keepStrokeWidth(object, pixels)));

/** Texts scale their strokes, and write none of the attributes that this replaces. */
const hasUniformStroke = (object: FabricObject) => object.strokeUniform && Boolean(object.stroke) && object.strokeWidth > 0 && !("fontSize" in object);

function keepStrokeWidth(object: FabricObject, pixels: number): Undo {
  const { x, y } = object.getObjectScaling();
  const isEven = Math.abs(x / y - 1) < 1e-3;
  const factor = isEven ? 1 / x : pixels;
  const own = object.getSvgStyles;
  return override(object, "getSvgStyles", (skipShadow) => {
    const { strokeWidth, strokeDashArray, strokeDashOffset } = object;
    const scaled = {
      strokeWidth: strokeWidth * factor,
      strokeDashArray: strokeDashArray?.map((length) => length * factor) ?? null,
      strokeDashOffset: strokeDashOffset * factor,
    };
    const styles = withProps(object, scaled, () => own.call(object, skipShadow));
    return isEven ? styles : `${styles} vector-effect: non-scaling-stroke;`;
  });
}

/** What the object model writes in their place. */
export const withoutOwnEffects = (svg: string): string => svg.replaceAll('vector-effect="non-scaling-stroke" ', "");
