import { model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { type Undo, undoAll } from "./overrides";

/** What the object model keeps to itself. */
type Text = model.FabricText & { _setSVGTextLineText(...line: unknown[]): void };

/** The object model itself writes justified lines word by word. */
const hasWholeLines = (object: model.FabricObject): object is Text => object instanceof model.FabricText && !object.textAlign.includes("justify");

/** Gives each word a place of its own. SVG viewers draw spaces narrower or wider beside some letters, the canvas never does. */
export const placeWords = (objects: model.FabricObject[]): Undo => undoAll(visibleObjects(objects).filter(hasWholeLines).map(placeWordsOf));

function placeWordsOf(text: Text): Undo {
  const own: Partial<Text> = text;
  const write = text._setSVGTextLineText;
  const styleOf = text.getCompleteStyleDeclaration;
  text._setSVGTextLineText = (...line) => {
    // A new part of a line begins where these styles differ: so they name their word as well.
    text.getCompleteStyleDeclaration = (line, letter) => {
      const style = styleOf.call(text, line, letter);
      return { ...style, fontFamily: `${style.fontFamily} ${text._textLines[line]!.slice(0, letter).lastIndexOf(" ")}` };
    };
    write.apply(text, line);
    delete own.getCompleteStyleDeclaration;
  };
  return () => delete own._setSVGTextLineText;
}
