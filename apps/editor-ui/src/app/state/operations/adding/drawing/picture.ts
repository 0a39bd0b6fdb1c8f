import { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { placeBy } from "./place";
import type { Reading } from "./reading";
import { linkOf } from "./references";

/** The pictures inside a drawing. One that is only linked to lies in a file that nobody has added. */
export async function picturesIn(drawing: SVGSVGElement): Promise<Map<string, HTMLImageElement>> {
  const pictures = new Map<string, HTMLImageElement>();
  for (const picture of drawing.querySelectorAll("image")) {
    const source = linkOf(picture);
    const loaded = source.startsWith("data:") ? await model.util.loadImage(source).catch(() => null) : null;
    if (loaded) pictures.set(source, loaded);
    else picture.remove();
  }
  return pictures;
}

export function pictureOf(element: SVGImageElement, { pictures, place }: Reading): PageObject[] {
  const picture = new model.FabricImage(pictures.get(linkOf(element))!, { strokeWidth: 0 });
  const [x, y, width, height] = (["x", "y", "width", "height"] as const).map((name) => element[name].baseVal.value) as [number, number, number, number];
  const across = width / picture.width || height / picture.height || 1;
  const down = height / picture.height || across;
  const { align, meetOrSlice } = element.preserveAspectRatio.baseVal;
  const even = meetOrSlice === SVGPreserveAspectRatio.SVG_MEETORSLICE_SLICE ? Math.max(across, down) : Math.min(across, down);
  const [scaleX, scaleY] = align === SVGPreserveAspectRatio.SVG_PRESERVEASPECTRATIO_NONE ? [across, down] : [even, even];
  // Its box may have room beside it, or cut it.
  const [roomX, roomY] = [(across / scaleX) * picture.width, (down / scaleY) * picture.height];
  const [left, top] = [((align - 2) % 3) * (roomX - picture.width), Math.floor((align - 2) / 3) * (roomY - picture.height)].map((twice) => twice / 2) as [number, number];
  picture.set({ cropX: Math.max(0, -left), cropY: Math.max(0, -top), width: Math.min(picture.width, roomX), height: Math.min(picture.height, roomY) });
  placeBy(picture, place(element).translate(x, y).scale(scaleX, scaleY).translate(Math.max(0, left) + picture.width / 2, Math.max(0, top) + picture.height / 2));
  return [picture];
}
