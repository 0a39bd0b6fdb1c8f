import { CurvedText } from "../lib/curved-text/curved-text";
import { isPattern } from "../lib/patterns/pattern";
import { keepMiddle } from "../lib/text-forms/middle";
import { type FabricObject, FabricText, fillInFrame, Gradient, onBaseline, Point, type TMat2D, TextPath, util } from "../model";
import { readsRightToLeft } from "../util/reading-order";
import { letterLayers } from "./letter-layers";

/** Letters that join, or run the other way, would read as something else one by one. */
export const hasLetters = (object: FabricObject): object is FabricText =>
  object instanceof FabricText && !isPattern(object) && object.text.trim() !== "" && !readsRightToLeft(object.text);

/** One object for each letter, where the text draws it and with its look, in as many layers as that takes; the lowest first. */
export function lettersOf(text: FabricText): FabricObject[][] {
  return letterLayers(text).map((look) => {
    const letters = singleLetters(text);
    for (const letter of letters) keepMiddle(letter, () => letter.set(look));
    return letters;
  });
}

function singleLetters(text: FabricText): FabricObject[] {
  const letters = text instanceof CurvedText ? curvedLetters(text) : lineLetters(text);
  for (const letter of letters) Object.assign(letter, { canvas: text.canvas, opacity: text.opacity });
  return letters;
}

function curvedLetters(text: CurvedText): FabricObject[] {
  const { objects } = text.toLetters();
  return text.letters.flatMap((letter, index) => {
    if (!letter.text) return [];
    const { type: _type, ...settings } = objects[index];
    const copy = new FabricText(letter.text, { ...settings, fill: letter.fill, stroke: letter.stroke, shadow: letter.shadow, styles: {} } as object);
    return [placed(copy, text, letter.calcOwnMatrix())];
  });
}

function lineLetters(text: FabricText): FabricObject[] {
  const settings = lookOf(text);
  const letters: FabricObject[] = [];
  let top = -text.height / 2;
  text._textLines.forEach((line, row) => {
    // Measuring a line places its letters.
    text.getLineWidth(row);
    const left = -text.width / 2 + text._getLineLeftOffset(row);
    const lineBox = text.getHeightOfLine(row) / text.lineHeight;
    const baseline = top + lineBox * (1 - text._fontSizeFraction);
    line.forEach((character, column) => {
      const box = text.__charBounds[row][column];
      const style = text._getStyleDeclaration(row, column);
      const letter = new FabricText(character, { ...settings, styles: { 0: { 0: style } } } as object);
      const { width, height } = letter;
      /** Of its middle, below its baseline. */
      const drop = (text._fontSizeFraction - 0.5) * height;
      if (text instanceof TextPath && text.path) {
        const { renderLeft = 0, renderTop = 0, angle = 0 } = onBaseline(text, box, style);
        const along = util.createRotateMatrix({ angle: util.radiansToDegrees(angle) });
        const start = util.createTranslateMatrix(renderLeft, renderTop);
        const middle = util.createTranslateMatrix((width - box.width) / 2, drop);
        const place = util.multiplyTransformMatrixArray([start, along, middle]);
        letter.fill = fillInFrame(text, place, letter);
        letters.push(placed(letter, text, place));
      } else {
        const center = new Point(left + box.left + width / 2, baseline + drop);
        shiftGradients(letter, center, text);
        letters.push(placed(letter, text, util.createTranslateMatrix(center.x, center.y)));
      }
    });
    top += text.getHeightOfLine(row);
  });
  return letters;
}

/** What a letter has of its text: all but its words, their layout and its place. */
function lookOf(text: FabricText): object {
  const { type: _type, text: _text, path: _path, styles: _styles, width: _width, height: _height, ...settings } = text.toObject() as object as Record<string, unknown>;
  const { fill, stroke, shadow } = text;
  return { ...settings, fill, stroke, shadow, backgroundColor: "", textAlign: "left", clipPath: undefined, visible: true };
}

/** A gradient runs over the whole text, not over each letter. */
function shiftGradients(letter: FabricText, center: Point, text: FabricText): void {
  const offsetX = letter.width / 2 - center.x - text.width / 2;
  const offsetY = letter.height / 2 - center.y - text.height / 2;
  for (const name of ["fill", "stroke"] as const) {
    const paint = letter[name];
    if (paint instanceof Gradient) {
      letter[name] = new Gradient({ ...paint.toObject(), id: undefined, offsetX: paint.offsetX + offsetX, offsetY: paint.offsetY + offsetY } as never) as typeof paint;
    }
  }
}

/** `place` is the letter's middle, as seen from the text's. */
function placed(letter: FabricText, text: FabricText, place: TMat2D): FabricText {
  util.applyTransformToObject(letter, util.multiplyTransformMatrices(text.calcTransformMatrix(), place));
  letter.setCoords();
  return letter;
}
