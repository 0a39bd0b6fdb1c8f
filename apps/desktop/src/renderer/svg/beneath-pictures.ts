import { layersOf, model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { type Undo, undoAll } from "./overrides";
import { isSolid } from "./photo-on-top";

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
  picture instanceof model.FabricImage && picture.globalCompositeOperation === "source-over" && picture.getObjectOpacity() === 1 && isSolid(picture);

/** An outline and a shadow lie outside of what is cut out, and stay. */
function isCutOutAs(object: FabricObject, mask: FabricObject["clipPath"]): boolean {
  if (!mask?.absolutePositioned || mask.inverted || !object.id || object.id !== mask.id || object.clipPath) return false;
  const { strokes, shadows } = layersOf(object);
  const place = object.calcTransformMatrix();
  return !object.stroke && !object.shadow && strokes.length + shadows.length === 0 && mask.calcTransformMatrix().every((value, i) => Math.abs(value - place[i]!) < 0.01);
}

/** In page units: how far both overlap, so that no seam shows. */
const SEAM = 1;

/** All around an element, less the picture. */
function besides(picture: FabricObject, element: FabricObject): model.Path {
  const { left, top, width, height } = element.getBoundingRect();
  const middle = new model.Point(left + width / 2, top + height / 2);
  // Letters may reach beyond their box.
  const around = cornersOf(3 * Math.max(width, height), 3 * Math.max(width, height)).map((corner) => corner.add(middle));
  const matrix = picture.calcTransformMatrix();
  const scale = picture.getObjectScaling();
  const hole = cornersOf(picture.width - 2 * SEAM / scale.x, picture.height - 2 * SEAM / scale.y).map((corner) => corner.transform(matrix));
  // It has to go round the other way, as the corners of a mirrored picture do already.
  if (matrix[0] * matrix[3] > matrix[1] * matrix[2]) hole.reverse();
  return new model.Path([around, hole].map((corners) => `M${corners.map(({ x, y }) => `${x} ${y}`).join("L")}Z`).join(""), { absolutePositioned: true });
}

const cornersOf = (width: number, height: number): model.Point[] =>
  [[-1, -1], [1, -1], [1, 1], [-1, 1]].map(([x = 0, y = 0]) => new model.Point((x * width) / 2, (y * height) / 2));
