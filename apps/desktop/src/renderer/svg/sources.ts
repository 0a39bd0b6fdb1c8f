import { model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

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
  const pictures = visibleObjects(objects).filter((object) => object instanceof model.FabricImage);
  const undos = pictures.map((picture) => {
    const { getSrc } = picture;
    return override(picture, "getSrc", (filtered) => {
      const source = getSrc.call(picture, filtered);
      return source.startsWith("data:") ? nameOf(source) : source;
    });
  });
  return {
    undo: undoAll(undos),
    insert: (svg) => [...names].reduce((whole, [source, name]) => whole.replaceAll(`href="${name}"`, () => `href="${model.util.string.escapeXml(source)}"`), svg),
  };
}
