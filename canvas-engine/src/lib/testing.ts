import { expect, vi } from "vitest";
import { FabricImage, type FabricObject, StaticCanvas } from "../model";
import { canvasOf } from "../util/surface";

/** Helpers of this folder's tests: drawing small things and reading their colours. */

export type Rgba = [number, number, number, number];

/** A page of its own on which one object, or a few, are drawn. */
export function pageOf(width: number, height: number, ...objects: FabricObject[]): StaticCanvas {
  const page = new StaticCanvas(undefined, { width, height, enableRetinaScaling: false, renderOnAddRemove: false });
  page.add(...objects);
  page.renderAll();
  return page;
}

export function colorAt(surface: StaticCanvas | HTMLCanvasElement | FabricImage["_element"], x: number, y: number): Rgba {
  const source = surface instanceof StaticCanvas ? surface.getElement() : surface;
  const [, ctx] = canvasOf(source.width, source.height);
  ctx.drawImage(source, 0, 0);
  return [...ctx.getImageData(x, y, 1, 1).data] as Rgba;
}

/** Whether an area of that colour is to be seen anywhere. */
export function shows(page: StaticCanvas, color: Rgba): boolean {
  const { width, height } = page.getElement();
  const { data } = page.getContext().getImageData(0, 0, width, height);
  let pixels = 0;
  for (let i = 0; i < data.length; i += 4) if (color.every((value, channel) => Math.abs(data[i + channel] - value) < 3)) pixels++;
  return pixels > 20;
}

/** A transparent surface with a filled rectangle. */
export function surfaceWith(width: number, height: number, color: string, ...box: [number, number, number, number] | []): HTMLCanvasElement {
  const [canvas, ctx] = canvasOf(width, height);
  ctx.fillStyle = color;
  ctx.fillRect(...((box.length ? box : [0, 0, width, height]) as [number, number, number, number]));
  return canvas;
}

/** The share of pixels that differ to the eye between two pictures of one size. */
export function difference(a: HTMLCanvasElement, b: HTMLCanvasElement): number {
  expect([a.width, a.height]).toEqual([b.width, b.height]);
  const [first, second] = [a, b].map((canvas) => canvas.getContext("2d")!.getImageData(0, 0, canvas.width, canvas.height).data);
  let pixels = 0;
  for (let i = 0; i < first.length; i += 4) {
    if ([0, 1, 2, 3].some((channel) => Math.abs(first[i + channel] - second[i + channel]) > 8)) pixels++;
  }
  return pixels / (first.length / 4);
}

/**
 * Notes all that is made to draw on. The answer does to it what the browser does when a graphics driver restarts:
 * it empties all surfaces at once, and gives them back one after the other, later.
 */
export function watchSurfaces(): (meanwhile?: () => void) => void {
  const surfaces: HTMLCanvasElement[] = [];
  const { createElement } = Document.prototype;
  vi.spyOn(document, "createElement").mockImplementation((name: string) => {
    const element = createElement.call(document, name);
    if (element instanceof HTMLCanvasElement) surfaces.push(element);
    return element;
  });
  return (meanwhile = () => {}) => {
    const lost = new Set([...surfaces, ...document.querySelectorAll("canvas")]);
    const isLost = vi.spyOn(CanvasRenderingContext2D.prototype, "isContextLost").mockImplementation(function (this: CanvasRenderingContext2D) {
      return lost.has(this.canvas);
    });
    const empty = (surface: HTMLCanvasElement) => surface.getContext("2d")?.reset();
    lost.forEach(empty);
    for (const surface of lost) surface.dispatchEvent(new Event("contextlost"));
    meanwhile();
    for (const surface of lost) {
      empty(surface);
      lost.delete(surface);
      surface.dispatchEvent(new Event("contextrestored"));
    }
    isLost.mockRestore();
  };
}
