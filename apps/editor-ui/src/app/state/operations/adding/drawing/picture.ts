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
  const [across, down] = [(width || picture.width) / picture.width, (height || picture.height) / picture.height];
  const isStretched = element.preserveAspectRatio.baseVal.align === SVGPreserveAspectRatio.SVG_PRESERVEASPECTRATIO_NONE;
  const fitting = Math.min(across, down);
  const middle = place(element).translate(x + (across * picture.width) / 2, y + (down * picture.height) / 2);
  placeBy(picture, isStretched ? middle.scale(across, down) : middle.scale(fitting));
  return [picture];
}
