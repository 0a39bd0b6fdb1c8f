/*
 * Turns a kind and its options into an element by handing them to that kind's factory, then lifts
 * the print area, where there is one, back to the front.
 */
import type { Canvas } from "../model";
import type { ElementOptions } from "./element2";
import { Group } from "./group";
import { Image2 } from "./image2";
import { Shape } from "./shape";
import { TextBox } from "./text-box";

const factories = { group: Group, image: Image2, shape: Shape, textbox: TextBox };

export type ElementKind = keyof typeof factories;

/** Puts new elements of every kind on a page. */
export class ElementManager {
  constructor(private readonly canvas: Canvas) {}

  async add(kind: ElementKind, options: ElementOptions): Promise<void> {
    const Factory = factories[kind];
    if (!Factory) throw new Error(`There are no elements of the kind "${kind}".`);
    // The caller's options are spread last, so a key passed as undefined still replaces its
    // default.
    await new Factory(this.canvas).add({ left: 0, top: 0, scaleX: 1, scaleY: 1, ...options });
    const printArea = this.canvas.getItem("printAreaRect");
    if (!printArea) return;
    this.canvas.bringObjectToFront(printArea);
    this.canvas.renderAll();
  }
}
