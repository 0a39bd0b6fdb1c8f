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
  const styleOf = text.getCompleteStyleDeclaration;
  // A new part of a line begins where these styles differ: so they name their word as well.
  const styleOfWord: typeof styleOf = (line, letter) => {
    const style = styleOf.call(text, line, letter);
    return { ...style, fontFamily: `${style.fontFamily} ${text._textLines[line]!.slice(0, letter).lastIndexOf(" ")}` };
  };
  return override(text, "_setSVGTextLineText", (spans, line, left, top) => {
    const undos = [override(text, "getCompleteStyleDeclaration", styleOfWord), measureWhole(text, line)];
    write.call(text, spans, line, left, top);
    undoAll(undos)();
  });
}

/** Letters that melt into one are narrower than alone: the next word stands where the line before it ends, not after the sum of its letters. */
function measureWhole(text: Text, line: number): Undo {
  const letters = text._textLines[line]!;
  const bounds = text.__charBounds[line]!;
  if (text.charSpacing !== 0 || !text.isEmptyStyles(line)) return () => {};
  const [, ctx] = canvasOf(1, 1);
  ctx.font = text._getFontDeclaration();
  const widths = letters.map((_, index) => ctx.measureText(letters.slice(0, index + 1).join("")).width);
  const measured = bounds.map((bound, index) => ({ ...bound, kernedWidth: index < letters.length ? widths[index]! - (widths[index - 1] ?? 0) : bound.kernedWidth }));
  // The first letter of a part counts by its own width.
  measured.forEach((bound) => (bound.width = bound.kernedWidth));
  text.__charBounds[line] = measured;
  return () => void (text.__charBounds[line] = bounds);
}
