import { isText, model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";
import { drawInstead } from "./pictures";

/** A mask has its place on the page. Inside a group, it is written there, too: counted back to the group's own space. */
export const placeMasks = (objects: model.FabricObject[]): Undo => undoAll(visibleObjects(objects).map(placeMaskOf));

function placeMaskOf({ clipPath, group }: model.FabricObject): Undo {
  if (!clipPath?.absolutePositioned || !group) return () => {};
  const mask = clipPath as model.FabricObject;
  const write = mask.toClipPathSVG;
  const toGroup = model.util.invertTransform(group.calcTransformMatrix()).join(" ");
  return override(mask, "toClipPathSVG", () => write.call(mask).replaceAll(' transform="', ` transform="matrix(${toGroup}) `));
}

/** A picture in letters covers the text that it is cut by. Programs without the text's font would show other letters around it. */
export function drawLettersBehindPictures(objects: model.FabricObject[], hasItsFont: (text: model.FabricText) => boolean): Undo {
  const all = visibleObjects(objects);
  const masks = new Set(all.map(({ clipPath }) => clipPath?.id));
  const texts = all.filter((object): object is model.FabricText => isText(object) && object.id !== undefined && masks.has(object.id) && object.opacity > 0);
  return undoAll(texts.filter((text) => !hasItsFont(text)).map((text) => drawInstead(text)));
}
