import { canvasOf, model, readsRightToLeft } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

/** What the object model keeps to itself. */
type Text = model.FabricText & {
  _setSVGTextLineText(spans: string[], line: number, left: number, top: number): void;
  __charBounds: { width: number; kernedWidth: number }[][];
  _getFontDeclaration(style?: object): string;
};

/** The object model itself writes justified lines word by word, and those along a path letter by letter. */
const hasWholeLines = (object: model.FabricObject): object is Text =>
  object instanceof model.FabricText && !object.path && !object.textAlign.includes("justify") && !readsRightToLeft(object.text) && model.readingDirection(object) === "ltr";

/** Gives each word a place of its own. SVG viewers draw spaces narrower or wider beside some letters, the canvas never does. */
export const placeWords = (objects: model.FabricObject[], isMeant: (text: model.FabricText) => boolean): Undo =>
  undoAll(visibleObjects(objects).filter(hasWholeLines).filter(isMeant).map(placeWordsOf));

function placeWordsOf(text: Text): Undo {
  const write = text._setSVGTextLineText;
  return override(text, "_setSVGTextLineText", (spans, line, left, top) => {
    const styleOf = text.getCompleteStyleDeclaration;
    // A new part of a line begins where these styles differ: so they name their word as well, and not the lines beside letters, which are drawn apart.
    const styleOfWord: typeof styleOf = (line, letter) => {
      const style = styleOf.call(text, line, letter);
      return { ...style, underline: false, overline: false, linethrough: false, fontFamily: `${style.fontFamily} ${text._textLines[line]!.slice(0, letter).lastIndexOf(" ")}` };
    };
    const undos = [measureWhole(text, line), override(text, "getCompleteStyleDeclaration", styleOfWord)];
    write.call(text, spans, line, left, top);
    undoAll(undos)();
  });
}

/**
 * Letters that melt into one are narrower than alone: the next word stands where those before it end, not after the sum of their widths.
 * After that sum, the page itself goes on where the look of the letters changes.
 */
function measureWhole(text: Text, line: number): Undo {
  if (text.charSpacing !== 0) return () => {};
  const letters = text._textLines[line]!;
  const bounds = text.__charBounds[line]!;
  const measured = [...bounds];
  const looks = letters.map((_, letter) => text.getCompleteStyleDeclaration(line, letter));
  const [, ctx] = canvasOf(1, 1);
  for (let start = 0, end = 1; end <= letters.length; end++) {
    if (end < letters.length && !model.util.hasStyleChanged(looks[end - 1]!, looks[end]!)) continue;
    ctx.font = text._getFontDeclaration(looks[start]);
    const kerning = bounds[start]!.kernedWidth - bounds[start]!.width;
    const sum = bounds.slice(start, end).reduce((sum, { kernedWidth }) => sum + kernedWidth, -kerning);
    const places = letters.slice(start, end).map((_, index) => ctx.measureText(letters.slice(start, start + index).join("")).width);
    places.forEach((place, index) => {
      const width = (places[index + 1] ?? sum) - place;
      // The first letter of a part counts by its own width.
      measured[start + index] = { ...bounds[start + index]!, width, kernedWidth: width + (index === 0 ? kerning : 0) };
    });
    start = end;
  }
  text.__charBounds[line] = measured;
  return () => void (text.__charBounds[line] = bounds);
}
