import { type FabricObject, Textbox } from "fabric";
import type { ElementRecord } from "./element-record";

const grown = new WeakMap<Textbox, { from: number; to: number }>();

/** In a substitute for its font, a text box may grow for its longest word as soon as it is made. */
export function noteStoredWidth(object: FabricObject, { width }: ElementRecord): void {
  if (object instanceof Textbox && Number(width) < object.width) grown.set(object, { from: Number(width), to: object.width });
}

/** The width from which it grows again: where its font is there, its words stand where they did. */
export function widthToStore(text: Textbox): number | null {
  const { from, to } = grown.get(text) ?? {};
  return from !== undefined && text.width === to && text.dynamicMinWidth === to ? from : null;
}
