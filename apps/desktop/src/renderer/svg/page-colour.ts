import { type model, withProps } from "@wenucraft/canvas-engine";
import { membersOf } from "./members";

/** Runs `action` while the page has no colour and its elements blend as they do in exports without one. */
export function withoutPageColour<R>(canvas: model.StaticCanvas, action: () => R): R {
  const apart = everyObject(canvas.getObjects()).filter(({ globalCompositeOperationInDownload: operation }) => operation);
  const own = apart.map(({ globalCompositeOperation }) => globalCompositeOperation);
  // Through `set`, which has a group around the element draw its members anew.
  const blend = (operations: typeof own) => apart.forEach((object, i) => object.set({ globalCompositeOperation: operations[i] }));
  try {
    blend(apart.map(({ globalCompositeOperationInDownload: operation }) => operation!));
    return withProps(canvas, { backgroundColor: "" }, action);
  } finally {
    blend(own);
  }
}

const everyObject = (objects: model.FabricObject[]): model.FabricObject[] => objects.flatMap((object) => [object, ...everyObject(membersOf(object))]);
