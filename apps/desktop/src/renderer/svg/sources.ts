import { isSvgUrl, model, pictureScale } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";
import { isPhoto, photoAsText } from "./photo";

/**
 * Adjusted photos are written pixel by pixel, and a repeated one with every tile: together they may be longer than any text.
 * So they have a short name until the page is written, and each stands in it once.
 */
export function nameSources(objects: model.FabricObject[]): { undo: Undo; insert(svg: string): string } {
  const names = new Map<string, string>();
  const nameOf = (source: string) => {
    if (!names.has(source)) names.set(source, `source:${names.size}`);
    return names.get(source)!;
  };
  const written = new Map<HTMLCanvasElement, string>();
  const pictures = visibleObjects(objects).filter((object) => object instanceof model.FabricImage);
  const undos = pictures.map((picture) => {
    const { getSrc } = picture;
    const write = (drawn: HTMLCanvasElement) => {
      if (!written.has(drawn)) written.set(drawn, isPhoto(getSrc.call(picture)) ? photoAsText(drawn) : getSrc.call(picture, true));
      return written.get(drawn)!;
    };
    return override(picture, "getSrc", (filtered) => {
      const { _element: pixels } = picture;
      const source = filtered && pixels instanceof HTMLCanvasElement ? write(pixels) : getSrc.call(picture, filtered);
      if (source.startsWith("data:")) return nameOf(source);
      return isSvgUrl(source) ? `${source}#${longestSide(picture)}` : source;
    });
  });
  return {
    undo: undoAll(undos),
    insert: (svg) => [...names].reduce((whole, [source, name]) => whole.replaceAll(`href="${name}"`, () => `href="${model.util.string.escapeXml(source)}"`), svg),
  };
}

/** In pixels, as many as a drawing needs where a program turns it into some. A few sizes only: copies of about the same one share a file. */
function longestSide(picture: model.FabricImage): number {
  const { x, y } = picture.getObjectScaling();
  const { naturalWidth, naturalHeight } = picture._originalElement as HTMLImageElement;
  return 2 ** Math.ceil(Math.log2(pictureScale() * Math.max(x * naturalWidth, y * naturalHeight)));
}
