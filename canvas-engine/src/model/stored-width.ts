import { type FabricObject, Textbox } from "fabric";
import type { ElementRecord } from "./element-record";

const grown = new WeakMap<Textbox, { from: number; to: number; left: number }>();

/** In a substitute for its font, a text box may grow for its longest word as soon as it is made. */
export function noteStoredWidth(object: FabricObject, { width }: ElementRecord): void {
  if (object instanceof Textbox && Number(width) < object.width) grown.set(object, { from: Number(width), to: object.width, left: object.left });
}

/** The width from which it grows again: where its font is there, its words stand where they did, unless they were moved. */
export function widthToStore(text: Textbox): number | null {
  const noted = grown.get(text);
  const isAsMade = noted && text.width === noted.to && text.dynamicMinWidth === noted.to && Math.abs(text.left - noted.left) < 0.01;
  return isAsMade ? noted.from : null;
}
