import { isPicture, model, withProps } from "@wenucraft/canvas-engine";
import { drawnPath } from "./drawn-path";
import { membersOf, visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

type FabricObject = model.FabricObject;

/** Strokes that keep their width however far an element is scaled; `inOnePiece`, each shape is written once, with its fill. */
export const keepStrokeWidths = (objects: FabricObject[], inOnePiece: boolean): Undo =>
  undoAll(visibleObjects(objects).filter(hasUniformStroke).map((object) => keepStrokeWidth(object, inOnePiece)));

/** Texts scale their strokes, and groups have none. */
const hasUniformStroke = (object: FabricObject) => object.strokeUniform && !("fontSize" in object) && membersOf(object).length === 0;

function keepStrokeWidth(object: FabricObject, inOnePiece: boolean): Undo {
  const { x, y } = object.getObjectScaling();
  return Math.abs(x / y - 1) < 1e-3 ? scaleBack(object, 1 / x) : writeStrokeApart(object, inOnePiece && !isPicture(object));
}

function scaleBack(object: FabricObject, factor: number): Undo {
  const own = object.getSvgStyles;
  return override(object, "getSvgStyles", (skipShadow) => {
    const { strokeWidth, strokeDashArray, strokeDashOffset } = object;
    const scaled = {
      strokeWidth: strokeWidth * factor,
      strokeDashArray: strokeDashArray?.map((length) => length * factor) ?? null,
      strokeDashOffset: strokeDashOffset * factor,
    };
    return withProps(object, scaled, () => own.call(object, skipShadow));
  });
}

/** A stretched shape would stretch its stroke: this becomes a path of its own, with the shape's points where they are seen. */
function writeStrokeApart(object: FabricObject, withFill: boolean): Undo {
  const own = object._toSVG;
  return override(object, "_toSVG", (reviver) => {
    if (!object.stroke || object.strokeWidth === 0) return own.call(object, reviver);
    if (withFill) return ["<g ", "COMMON_PARTS", ">\n", outlineOf(object), "</g>\n"];
    const shape = withProps(object, { stroke: null, strokeDashArray: null }, () => own.call(object, reviver).join(""));
    const parts = [isPicture(object) || object.hasFill() ? shape.replace("COMMON_PARTS", 'style="stroke: none" ') : "", outlineOf(object, 'style="fill: none" ')];
    // Both take their paint from what is around them, and cast one shadow.
    return ["<g ", "COMMON_PARTS", ">\n", ...(object.paintFirst === "stroke" ? parts.reverse() : parts), "</g>\n"];
  });
}

function outlineOf(object: FabricObject, style = ""): string {
  const scale = object.getObjectScaling();
  // Paths are written from a corner of their own.
  const { x, y } = object instanceof model.Path ? object.pathOffset : { x: 0, y: 0 };
  const path = drawnPath(object, new DOMMatrix([scale.x, 0, 0, scale.y, x, y]));
  return `<path transform="matrix(${1 / scale.x} 0 0 ${1 / scale.y} ${x - x / scale.x} ${y - y / scale.y})" ${style}d="${path}"></path>\n`;
}

/** What the object model writes in their place. */
export const withoutOwnEffects = (svg: string): string => svg.replaceAll('vector-effect="non-scaling-stroke" ', "");
