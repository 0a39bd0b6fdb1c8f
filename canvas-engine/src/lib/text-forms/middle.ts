import { type FabricObject, FabricText, Path, Point, TextPath } from "../../model";
import { growAsNeeded } from "../../objects/grown-box";
import { CurvedText } from "../curved-text/curved-text";
import { pathData } from "./path-data";
import { textSettings } from "./text-settings";

/** The middle of an element, and of a text's letters, wherever in its box they stand. */
export function middleOf(object: FabricObject): Point {
  if (!(object instanceof FabricText) || object instanceof CurvedText) return object.getRelativeCenterPoint();
  const isOnPath = object instanceof TextPath && Boolean(object.path);
  const isWave = isOnPath && object.zunTextPathType === "wave";
  const { left, top, right, bottom } = isOnPath ? (isWave ? flat(object) : object).lettersBox : linesBox(object);
  // Round a circle, letters face all ways.
  const aside = isOnPath && object.zunTextPathType !== "circle" ? object.lettersAside : new Point();
  return new Point((left + right) / 2, (top + bottom) / 2).add(aside).transform(object.calcOwnMatrix());
}

/** A wave's letters, on the straight line that it swings around: there they stay, however high and long it becomes. */
function flat(text: TextPath): TextPath {
  const widthOfTextPath = Number(text.zunStyles?.["widthOfTextPath"]) || text.width;
  return new TextPath(text.text, { ...textSettings(text), path: new Path(pathData(0, { type: "custom", widthOfTextPath })) } as object);
}

/** Changes an element whose middle is to stay where it is. */
export function keepMiddle(object: FabricObject, change: () => void): void {
  const middle = middleOf(object);
  change();
  moveMiddle(object, middle);
}

/** For what makes letters wider or narrower: a curve grows around its middle, and a text box as while it is typed into. */
export function keepPlace(text: FabricObject, change: () => void): void {
  if (text instanceof CurvedText) keepMiddle(text, change);
  else growAsNeeded(text, change);
}

export function moveMiddle(object: FabricObject, middle: Point): void {
  const { x, y } = middle.subtract(middleOf(object));
  object.set({ left: object.left + x, top: object.top + y });
  object.setCoords();
}

function linesBox(text: FabricText) {
  const ends = text._textLines.flatMap((line, index) => {
    if (line.length === 0) return [];
    const [offset, width] = [text._getLineLeftOffset(index), text.getLineWidth(index)];
    const left = offset - text.width / 2;
    return [left, left + width];
  });
  const [top, bottom] = [-text.height / 2, text.height / 2];
  return ends.length > 0 ? { left: Math.min(...ends), right: Math.max(...ends), top, bottom } : { left: 0, right: 0, top, bottom };
}
