import { isPattern, layersOf, model } from "@wenucraft/canvas-engine";
import { besides } from "./besides-picture";
import { visibleObjects } from "./members";
import { type Undo, undoAll } from "./overrides";
import { isSolidColour } from "./paint";
import { isSolid } from "./photo-on-top";
import { cutsAlongOutline } from "./pictures";

type FabricObject = model.FabricObject;

/** Draws a text or a shape that a picture fills only where the picture doesn't reach: a hair of it would show along every edge. */
export function hideBeneathPictures(objects: FabricObject[]): Undo {
  const all = visibleObjects(objects);
  return undoAll(all.map((picture, place) => {
    const filled = all.slice(0, place).find((object) => isCutOutAs(object, picture.clipPath));
    if (!filled || !hidesAll(picture)) return () => {};
    filled.set({ clipPath: besides(picture, filled), dirty: true });
    return () => filled.set({ clipPath: undefined, dirty: true });
  }));
}

const hidesAll = (picture: FabricObject) =>
  picture instanceof model.FabricImage && picture.getObjectOpacity() === 1 && isSolid(picture) && liesOnTop(picture);

/** A group can be cut, too, or blend with what lies beneath it. */
const liesOnTop = ({ globalCompositeOperation, group }: FabricObject): boolean =>
  globalCompositeOperation === "source-over" && (!group || (!group.clipPath && liesOnTop(group)));

/** Outlines, shadows and repetitions lie outside of what is cut out, and stay. */
function isCutOutAs(object: FabricObject, mask: FabricObject["clipPath"]): boolean {
  if (!mask?.absolutePositioned || mask.inverted || !object.id || object.id !== mask.id || object.clipPath || isPattern(object)) return false;
  const { strokes, shadows } = layersOf(object);
  return !object.stroke && !object.shadow && strokes.length + shadows.length === 0 && cutsWhole(mask as FabricObject) && hasFormOf(object, mask as FabricObject);
}

/** Through what is half transparent itself, half of the picture is to be seen. */
const cutsWhole = (mask: FabricObject) =>
  mask instanceof model.FabricText ? Object.values(mask.styles).flatMap((line) => Object.values(line)).every(({ fill }) => !fill || isSolidColour(fill)) : cutsAlongOutline(mask);

const FORM = ["width", "height", ...model.FabricText.textLayoutProperties];

/** Older designs hold pictures in words that their text has no more: both are to be seen. */
function hasFormOf(object: FabricObject, mask: FabricObject): boolean {
  const place = object.calcTransformMatrix();
  return mask.calcTransformMatrix().every((value, i) => Math.abs(value - place[i]!) < 0.01) &&
    FORM.every((key) => JSON.stringify(object.get(key)) === JSON.stringify(mask.get(key)));
}
