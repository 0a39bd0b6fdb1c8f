import { model } from "@wenucraft/canvas-engine";
import { override, type Undo, undoAll } from "../overrides";
import type { Ending } from "./endings";

type FabricObject = model.FabricObject;
type Gradient = model.Gradient<"linear"> | model.Gradient<"radial">;

/** Shapes that end at the cut become larger: between two that are see-through, a line would show. Pictures are made ready for theirs. */
export const spreadInBleed = (endings: Ending[], bleed: number): Undo =>
  undoAll(endings.flatMap(({ element, larger, kind }) => [
    ...groupsOf(element).map((group) => makeRoom(group, bleed)),
    kind === "shape" ? spread(element, larger) : leaveOutShadow(element),
  ]));

const groupsOf = ({ group }: FabricObject): model.Group[] => (group ? [group, ...groupsOf(group)] : []);

/** The bitmap on which a group is drawn ends with its members. */
function makeRoom(group: model.Group, around: number): Undo {
  const measure = group._getCacheCanvasDimensions;
  return override(group, "_getCacheCanvasDimensions", () => {
    const needed = measure.call(group);
    const { x, y } = group.getObjectScaling();
    const room = (zoom: number) => Math.ceil(2 * around * zoom);
    return { ...needed, width: needed.width + room(needed.zoomX / x), height: needed.height + room(needed.zoomY / y) };
  });
}

/** It shows in the bleed only, and would fall onto what goes on there. */
function leaveOutShadow(element: FabricObject): Undo {
  const { shadow, zunStyles, opacity } = element;
  if (opacity < 1) return () => {};
  element.set({ shadow: null, zunStyles: { ...zunStyles, shadowLayers: [] }, dirty: true });
  return () => element.set({ shadow, zunStyles, dirty: true });
}

function spread(shape: FabricObject, larger: model.TMat2D): Undo {
  const before = { ...model.util.saveObjectTransform(shape), fill: shape.fill, dirty: true };
  const own = shape.calcOwnMatrix();
  if (shape.fill instanceof model.Gradient) shape.fill = inPlace(shape.fill, shape, multiply(model.util.invertTransform(own), larger, own));
  model.util.addTransformToObject(shape, larger);
  shape.set({ dirty: true });
  return () => shape.set(before);
}

/** Inside the cut no colour changes. */
function inPlace(gradient: Gradient, { width, height }: FabricObject, larger: model.TMat2D): Gradient {
  const [w, h] = gradient.gradientUnits === "percentage" ? [width, height] : [1, 1];
  const toShape: model.TMat2D = [w, 0, 0, h, gradient.offsetX - width / 2, gradient.offsetY - height / 2];
  const gradientTransform = multiply(model.util.invertTransform(toShape), model.util.invertTransform(larger), toShape, gradient.gradientTransform ?? model.iMatrix);
  return new model.Gradient({ ...gradient.toObject(), gradientTransform }) as Gradient;
}

const multiply = (...matrices: model.TMat2D[]) => model.util.multiplyTransformMatrixArray(matrices);
