import { type model, withProps } from "@wenucraft/canvas-engine";
import { membersOf } from "./members";

/** Runs `action` while the page has no colour and its elements blend as they do in exports without one. */
export function withoutPageColour<R>(canvas: model.StaticCanvas, action: () => R): R {
  const apart = everyObject(canvas.getObjects()).filter(({ globalCompositeOperationInDownload: operation }) => operation);
  const draw = apart.reduce<() => R>(
    (inner, object) => () => withProps(object, { globalCompositeOperation: object.globalCompositeOperationInDownload! }, inner),
    action,
  );
  return withProps(canvas, { backgroundColor: "" }, draw);
}

const everyObject = (objects: model.FabricObject[]): model.FabricObject[] => objects.flatMap((object) => [object, ...everyObject(membersOf(object))]);
