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

/** What is written around an element, from the inside: here each layer has its place, whichever is asked for first. */
const LAYERS = [
  // Members of a group blend with each other, not with its shadow.
  "members",
  "copies",
  "shadow",
  // Further outlines and shadows: each is a copy of the element with a shadow of its own.
  "styles",
  // In place of all letters so far.
  "shapes",
  // In place of all so far.
  "picture",
  "blending",
  // Shows what has blended.
  "bleed",
] as const;

interface Layer {
  place: number;
  write: (inside: () => string) => string;
}

const layersAround = new WeakMap<model.FabricObject, Layer[]>();

/** Lets an object write itself in another way for a while; `inside` writes it without this layer and those around it. */
export function overrideSvg(object: model.FabricObject, layer: (typeof LAYERS)[number], write: Layer["write"]): Undo {
  const before = layersAround.get(object) ?? [];
  const layers = [...before, { place: LAYERS.indexOf(layer), write }].sort((a, b) => a.place - b.place);
  layersAround.set(object, layers);
  const own = (): string => Object.getPrototypeOf(object).toSVG.call(object);
  const undo = override(object, "toSVG", () => layers.reduce((inside, { write }) => () => write(inside), own)());
  return () => {
    undo();
    layersAround.set(object, before);
  };
}

/** Undoes the last change first. */
export const undoAll = (undos: Undo[]): Undo => () => undos.reverse().forEach((undo) => undo());
