import { isText, model } from "@wenucraft/canvas-engine";

type FabricObject = model.FabricObject;

/** A mask for all around an element, less the picture that fills it. */
export function besides(picture: FabricObject, element: FabricObject): model.Path {
  const { left, top, width, height } = element.getBoundingRect();
  const middle = new model.Point(left + width / 2, top + height / 2);
  // Letters may reach beyond their box.
  const around = cornersOf(3 * Math.max(width, height), 3 * Math.max(width, height)).map((corner) => corner.add(middle));
  const matrix = picture.calcTransformMatrix();
  const hole = hiddenBy(picture, element).map((corner) => corner.transform(matrix));
  // It has to go round the other way, as the corners of a mirrored picture do already.
  if (matrix[0] * matrix[3] > matrix[1] * matrix[2]) hole.reverse();
  return new model.Path([around, hole].map((corners) => `M${corners.map(({ x, y }) => `${x} ${y}`).join("L")}Z`).join(""), { absolutePositioned: true });
}

/** In page units: how far both overlap, so that no seam shows. */
const SEAM = 1;

/** The corners of what needs no drawing, in the picture's own space. Where a shape ends with the picture, its edge is hidden, too. */
function hiddenBy(picture: FabricObject, element: FabricObject): model.Point[] {
  const toPicture = model.util.multiplyTransformMatrices(model.util.invertTransform(picture.calcTransformMatrix()), element.calcTransformMatrix());
  const reached = cornersOf(element.width, element.height).map((corner) => corner.transform(toPicture));
  const scale = picture.getObjectScaling();
  const edge = (end: number, axis: "x" | "y") => {
    const goesOn = isText(element) || reached.some((corner) => corner[axis] * Math.sign(end) > Math.abs(end) + 0.01);
    return end + (Math.sign(end) * (goesOn ? -SEAM : SEAM)) / scale[axis];
  };
  return cornersOf(picture.width, picture.height).map(({ x, y }) => new model.Point(edge(x, "x"), edge(y, "y")));
}

const cornersOf = (width: number, height: number): model.Point[] =>
  [[-1, -1], [1, -1], [1, 1], [-1, 1]].map(([x = 0, y = 0]) => new model.Point((x * width) / 2, (y * height) / 2));
