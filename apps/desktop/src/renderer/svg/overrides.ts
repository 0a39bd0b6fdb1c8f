import type { model } from "@wenucraft/canvas-engine";

export type Undo = () => void;

/** Lets an object write itself in another way for a while; `own` writes it as it did before. */
export function overrideSvg(object: model.FabricObject, write: (own: () => string) => string): Undo {
  const before = Object.getOwnPropertyDescriptor(object, "toSVG");
  const own = object.toSVG;
  object.toSVG = (reviver) => write(() => own.call(object, reviver));
  return () => {
    if (before) Object.defineProperty(object, "toSVG", before);
    else delete (object as Partial<model.FabricObject>).toSVG;
  };
}

export const hasOverride = (object: model.FabricObject): boolean => Object.hasOwn(object, "toSVG");

/** Undoes the last change first. */
export const undoAll = (undos: Undo[]): Undo => () => undos.reverse().forEach((undo) => undo());
