import { Gradient, type GraphemeBBox, Point, util, type FabricText, type TMat2D } from "fabric";

interface Box {
  width: number;
  height: number;
}

/**
 * A text's fill for a letter that is drawn in a frame of its own: a gradient would begin anew there, and runs on like this.
 * The frame is placed from the text's centre, and `box` is what the letter is drawn as a part of there.
 */
export function fillInFrame(text: Pick<FabricText, "fill"> & Box, frame: TMat2D, box: Box = text): FabricText["fill"] {
  const { fill } = text;
  if (!(fill instanceof Gradient) || fill.gradientUnits === "percentage" || fill.gradientTransform) return fill;
  const { type, coords, colorStops, offsetX, offsetY } = fill;
  const toFrame = util.invertTransform(frame);
  const place = (x: number, y: number) => new Point(x - text.width / 2, y - text.height / 2).transform(toFrame).add(new Point(box.width / 2, box.height / 2));
  const [start, end] = [place(Number(coords.x1), Number(coords.y1)), place(Number(coords.x2), Number(coords.y2))];
  return new Gradient({ type, colorStops, offsetX, offsetY, coords: { ...coords, x1: start.x, y1: start.y, x2: end.x, y2: end.y } }) as typeof fill;
}

/** The frame in which a letter on a path is drawn. */
export function frameOf({ renderLeft = 0, renderTop = 0, angle = 0 }: Partial<GraphemeBBox> = {}): TMat2D {
  const turn = util.createRotateMatrix({ angle: util.radiansToDegrees(angle) });
  return util.multiplyTransformMatrices(util.createTranslateMatrix(renderLeft, renderTop), turn);
}
