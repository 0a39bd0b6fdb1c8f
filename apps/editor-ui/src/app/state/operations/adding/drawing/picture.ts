import { canvasOf, model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { finenessOf } from "./fineness";
import { fittingOf } from "./fitting";
import { growthOf, placeBy } from "./place";
import type { Reading } from "./reading";
import { linkOf } from "./references";

/** The pictures inside a drawing. One that is only linked to lies in a file that nobody has added. */
export async function picturesIn(drawing: SVGSVGElement, missing: Set<string>): Promise<Map<string, HTMLImageElement>> {
  const pictures = new Map<string, HTMLImageElement>();
  for (const picture of drawing.querySelectorAll("image")) {
    const source = linkOf(picture);
    const loaded = source.startsWith("data:") ? await model.util.loadImage(source).catch(() => null) : null;
    if (loaded) {
      pictures.set(source, loaded);
    } else {
      if (source) missing.add("linked pictures");
      picture.remove();
    }
  }
  return pictures;
}

export function pictureOf(element: SVGImageElement, reading: Reading): PageObject[] {
  const [x, y, width, height] = (["x", "y", "width", "height"] as const).map((name) => element[name].baseVal.value) as [number, number, number, number];
  const place = reading.place(element);
  const picture = new model.FabricImage(photoFor(element, growthOf(place), reading), { strokeWidth: 0 });
  // Without a size in the drawing, it has its own.
  const growing = width / picture.width || height / picture.height || 1;
  const box = { width: width || growing * picture.width, height: height || growing * picture.height };
  const { scaleX, scaleY, left, top, ...room } = fittingOf(element, box, picture);
  picture.set({ cropX: Math.max(0, -left), cropY: Math.max(0, -top), width: Math.min(picture.width, room.width), height: Math.min(picture.height, room.height) });
  placeBy(picture, place.translate(x, y).scale(scaleX, scaleY).translate(Math.max(0, left) + picture.width / 2, Math.max(0, top) + picture.height / 2));
  return [picture];
}

/** A drawing may repeat a photo hundreds of times, but a page stores it with each. Once that would be too much, small copies take its place. */
function photoFor(element: SVGImageElement, growth: number, reading: Reading): HTMLImageElement | HTMLCanvasElement {
  const source = linkOf(element);
  const photo = reading.pictures.get(source)!;
  reading.left.letters -= source.length;
  const [width, height] = [element.width, element.height].map(({ baseVal }) => baseVal.value * growth) as [number, number];
  if (reading.left.letters >= 0 || !width || !height) return photo;
  const share = Math.min(1, finenessOf({ width, height }, true, reading) * Math.max(width / photo.width, height / photo.height));
  const [copy, ctx] = canvasOf(Math.ceil(photo.width * share), Math.ceil(photo.height * share));
  ctx.drawImage(photo, 0, 0, copy.width, copy.height);
  return copy;
}
