import type { model } from "@wenucraft/canvas-engine";

export type Undo = () => void;

/** Puts a member of its own on an object, over the one of its kind. */
export function override<O extends object, Name extends keyof O>(object: O, name: Name, value: O[Name]): Undo {
  const before = Object.getOwnPropertyDescriptor(object, name);
  object[name] = value;
  return () => {
    if (before) Object.defineProperty(object, name, before);
    else delete (object as Partial<O>)[name];
  };
}

/** Lets an object write itself in another way for a while; `own` writes it as it did before. */
export function overrideSvg(object: model.FabricObject, write: (own: () => string) => string): Undo {
  const own = object.toSVG;
  return override(object, "toSVG", (reviver) => write(() => own.call(object, reviver)));
}

/** Undoes the last change first. */
export const undoAll = (undos: Undo[]): Undo => () => undos.reverse().forEach((undo) => undo());
