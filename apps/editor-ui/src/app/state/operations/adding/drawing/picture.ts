import { canvasOf, model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { finenessOf } from "./fineness";
import { fittingOf } from "./fitting";
import { growthOf, placeBy } from "./place";
import type { Reading } from "./reading";
import { linkOf } from "./references";

/** The pictures inside a drawing. One that is only linked to lies in a file that nobody has added: it loses its address, or the browser would ask for it. */
export async function picturesIn(drawing: SVGSVGElement): Promise<Map<string, HTMLImageElement>> {
  const pictures = new Map<string, HTMLImageElement>();
  for (const picture of drawing.querySelectorAll("image")) {
    const source = linkOf(picture);
    const loaded = source.startsWith("data:") ? await model.util.loadImage(source).catch(() => null) : null;
    if (loaded) pictures.set(source, loaded);
    else if (source) for (const name of ["href", "xlink:href"]) picture.removeAttribute(name);
    else picture.remove();
  }
  return pictures;
}

export function pictureOf(element: SVGImageElement, reading: Reading): PageObject[] {
  const source = linkOf(element);
  const photo = reading.pictures.get(source);
  if (!photo) {
    if (!reading.isClip && element.checkVisibility({ opacityProperty: true })) reading.missing.add("linked pictures");
    return [];
  }
  const [x, y, width, height] = (["x", "y", "width", "height"] as const).map((name) => element[name].baseVal.value) as [number, number, number, number];
  const place = reading.place(element);
  reading.left.letters -= source.length;
  // Without a size in the drawing, it has its own.
  const growing = width / photo.width || height / photo.height || 1;
  const box = { width: width || growing * photo.width, height: height || growing * photo.height };
  const growth = growthOf(place);
  const stored = asStored(photo, box, growth, reading);
  const picture = new model.FabricImage(hasHardEdges(element) ? withHardEdges(stored, fittingOf(element, box, stored), growth, reading) : stored, { strokeWidth: 0 });
  const { scaleX, scaleY, left, top, ...room } = fittingOf(element, box, picture);
  picture.set({ cropX: Math.max(0, -left), cropY: Math.max(0, -top), width: Math.min(picture.width, room.width), height: Math.min(picture.height, room.height) });
  placeBy(picture, place.translate(x, y).scale(scaleX, scaleY).translate(Math.max(0, left) + picture.width / 2, Math.max(0, top) + picture.height / 2));
  return [picture];
}

/** A drawing may repeat a photo hundreds of times, but a page stores it with each. Once that would be too much, small copies take its place. */
function asStored(photo: HTMLImageElement, box: { width: number; height: number }, growth: number, reading: Reading): HTMLImageElement | HTMLCanvasElement {
  // A mask's photos are written anew, and less well packed.
  const isInMask = reading.open.some(({ localName }) => localName === "mask");
  if (reading.left.letters >= 0 && !isInMask) return photo;
  const [width, height] = [box.width * growth, box.height * growth];
  const share = Math.min(1, finenessOf({ width, height }, true, reading) * Math.max(width / photo.width, height / photo.height));
  const [copy, ctx] = canvasOf(Math.ceil(photo.width * share), Math.ceil(photo.height * share));
  ctx.drawImage(photo, 0, 0, copy.width, copy.height);
  return copy;
}

const hasHardEdges = (element: Element) => ["pixelated", "crisp-edges"].includes(getComputedStyle(element).imageRendering);

/** Pages blur what they enlarge: of a heat map with a pixel for each value, colours would be left that stand for others. */
function withHardEdges(photo: HTMLImageElement | HTMLCanvasElement, { scaleX, scaleY }: { scaleX: number; scaleY: number }, growth: number, reading: Reading): HTMLImageElement | HTMLCanvasElement {
  const [across, down] = [scaleX * growth, scaleY * growth];
  const fineness = finenessOf({ width: photo.width * across, height: photo.height * down }, false, reading);
  const [columns, rows] = [across, down].map((size) => Math.max(1, Math.floor(size * fineness))) as [number, number];
  if (columns * rows === 1) return photo;
  const [copy, ctx] = canvasOf(photo.width * columns, photo.height * rows);
  ctx.imageSmoothingEnabled = false;
  ctx.drawImage(photo, 0, 0, copy.width, copy.height);
  return copy;
}
