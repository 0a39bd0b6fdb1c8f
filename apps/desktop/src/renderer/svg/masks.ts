import { model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

/** A mask has its place on the page. Inside a group, it is written there, too: counted back to the group's own space. */
export const placeMasks = (objects: model.FabricObject[]): Undo => undoAll(visibleObjects(objects).map(placeMaskOf));

function placeMaskOf({ clipPath, group }: model.FabricObject): Undo {
  if (!clipPath?.absolutePositioned || !group) return () => {};
  const mask = clipPath as model.FabricObject;
  const write = mask.toClipPathSVG;
  const toGroup = model.util.invertTransform(group.calcTransformMatrix()).join(" ");
  return override(mask, "toClipPathSVG", () => write.call(mask).replaceAll(' transform="', ` transform="matrix(${toGroup}) `));
}
