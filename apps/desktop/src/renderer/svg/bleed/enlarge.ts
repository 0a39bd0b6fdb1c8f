import { model, withProps } from "@wenucraft/canvas-engine";
import { overrideSvg, type Undo, undoAll } from "../overrides";
import { canBeTwice, isShape, lastDrawn } from "./as-it-is";
import { type Ending, missedBy, spansOf } from "./ending-at-cut";

type FabricObject = model.FabricObject;
type Gradient = model.Gradient<"linear"> | model.Gradient<"radial">;

/**
 * In a file, what covers the page goes on beyond it as it is, a little larger: programs round its edge, and would show white there.
 * `isCut`: in a bleed, a photo goes on as in a mirror, or another part of it would show where the cut lies beside.
 */
export function enlarge(endings: Ending[], canvas: model.Canvas, around: number, isCut: boolean): Undo {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const scale = 1 + (2 * (around + 2 * missedBy(canvas))) / Math.min(w, h);
  const seen = isCut ? endings.slice(lastDrawn(endings) + 1) : endings.filter(canBeTwice);
  return undoAll(seen.map((ending) => {
    const { element } = ending;
    const grown = grownOnPage(element, canvas, scale);
    const group = element.group?.calcTransformMatrix() ?? model.iMatrix;
    const inGroup = (onPage: model.TMat2D) => multiply(model.util.invertTransform(group), onPage, group);
    if (isShape(element)) return spread(element, inGroup(grown));
    return layOnCopies(element, [...(spansPage(element, canvas) ? [grown] : []), ...(isCut ? mirrorsOf(ending, canvas) : [])].map(inGroup));
  }));
}

/** A larger copy of a band would show along its other sides. */
const spansPage = (element: FabricObject, canvas: model.Canvas) => spansOf(element, canvas).every(({ atStart, atEnd }) => atStart && atEnd);

/** As the page would grow; but sides that don't reach its edge stay where they are, such as the lower one of a band along the top. */
function grownOnPage(element: FabricObject, canvas: model.Canvas, scale: number): model.TMat2D {
  const [[x, left], [y, top]] = spansOf(element, canvas).map(({ start, end, page, atStart, atEnd }) => {
    const grow = (place: number) => page / 2 + (place - page / 2) * scale;
    const [from, to] = [atStart ? grow(start) : start, atEnd ? grow(end) : end];
    const stretch = (to - from) / (end - start);
    return [stretch, from - start * stretch];
  }) as [[number, number], [number, number]];
  return [x, 0, 0, y, left, top];
}

/** At each side and corner that it reaches, a hair below the photo, whose edge may be soft. */
function mirrorsOf({ element, miss }: Ending, canvas: model.Canvas): model.TMat2D[] {
  const inside = Math.max(miss, missedBy(canvas) / 4);
  // Where more than half of it hangs over, the mirror would show on the page, or beyond its other edge.
  const [across, down] = spansOf(element, canvas).map(({ start, end, page, atStart, atEnd }) => [
    ...(atStart && start + end > 2 * inside ? [[-1, 2 * inside] as const] : []),
    ...(atEnd && start + end < 2 * (page - inside) ? [[-1, 2 * (page - inside)] as const] : []),
    [1, 0] as const,
  ]);
  return across!.flatMap(([x, left]) => down!.map(([y, top]): model.TMat2D => [x, 0, 0, y, left, top])).slice(0, -1);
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
