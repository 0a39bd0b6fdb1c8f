import { model, withProps } from "@wenucraft/canvas-engine";
import { overrideSvg, type Undo, undoAll } from "../overrides";
import { canBeTwice, isShape, lastDrawn } from "./as-it-is";
import { type Ending, missedBy } from "./ending-at-cut";

type FabricObject = model.FabricObject;
type Gradient = model.Gradient<"linear"> | model.Gradient<"radial">;

/**
 * In a file, what covers the page goes on beyond it as it is, a little larger: programs round its edge, and would show white there.
 * `isCut`: in a bleed, a photo goes on as in a mirror, or another part of it would show where the cut lies beside.
 */
export function enlarge(endings: Ending[], canvas: model.Canvas, around: number, isCut: boolean): Undo {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const scale = 1 + (2 * (around + 2 * missedBy(canvas))) / Math.min(w, h);
  const grown: model.TMat2D = [scale, 0, 0, scale, (w / 2) * (1 - scale), (h / 2) * (1 - scale)];
  const seen = isCut ? endings.slice(lastDrawn(endings) + 1) : endings.filter(canBeTwice);
  return undoAll(seen.map((ending) => {
    const { element } = ending;
    const group = element.group?.calcTransformMatrix() ?? model.iMatrix;
    const inGroup = (onPage: model.TMat2D) => multiply(model.util.invertTransform(group), onPage, group);
    if (isShape(element)) return spread(element, inGroup(grown));
    return layOnCopies(element, [grown, ...(isCut ? mirrorsOf(ending, canvas) : [])].map(inGroup));
  }));
}

/** At each side, a hair below the photo, whose edge may be soft. The corners between them are the larger copy's. */
function mirrorsOf({ miss }: Ending, canvas: model.Canvas): model.TMat2D[] {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const inside = Math.max(miss, missedBy(canvas) / 4);
  return [
    ...[inside, w - inside].map((x): model.TMat2D => [-1, 0, 0, 1, 2 * x, 0]),
    ...[inside, h - inside].map((y): model.TMat2D => [1, 0, 0, -1, 0, 2 * y]),
  ];
}

/** Half transparent, it can't lie on another. */
function spread(shape: FabricObject, larger: model.TMat2D): Undo {
  const before = { ...model.util.saveObjectTransform(shape), fill: shape.fill, dirty: true };
  const own = shape.calcOwnMatrix();
  if (shape.fill instanceof model.Gradient) shape.fill = inPlace(shape.fill, shape, multiply(model.util.invertTransform(own), larger, own));
  model.util.addTransformToObject(shape, larger);
  shape.set({ dirty: true });
  return () => shape.set(before);
}

/** Inside the page no colour changes. */
function inPlace(gradient: Gradient, { width, height }: FabricObject, larger: model.TMat2D): Gradient {
  const [w, h] = gradient.gradientUnits === "percentage" ? [width, height] : [1, 1];
  const toShape: model.TMat2D = [w, 0, 0, h, gradient.offsetX - width / 2, gradient.offsetY - height / 2];
  const gradientTransform = multiply(model.util.invertTransform(toShape), model.util.invertTransform(larger), toShape, gradient.gradientTransform ?? model.iMatrix);
  return new model.Gradient({ ...gradient.toObject(), gradientTransform }) as Gradient;
}

const multiply = (...matrices: model.TMat2D[]) => model.util.multiplyTransformMatrixArray(matrices);

/** All of a picture stays as it is. */
const layOnCopies = (picture: FabricObject, copies: model.TMat2D[]): Undo =>
  overrideSvg(picture, "copies", (own) => {
    const markup = withProps(picture, { opacity: 1 }, own);
    const beneath = copies.map((matrix) => `<g transform="matrix(${matrix.join(" ")})">${markup}</g>\n`);
    return `<g opacity="${picture.opacity}">${beneath.join("")}${markup}</g>\n`;
  });
