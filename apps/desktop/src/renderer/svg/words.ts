import { model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

/** What the object model keeps to itself. */
type Text = model.FabricText & { _setSVGTextLineText(...line: unknown[]): void };

/** The object model itself writes justified lines word by word. */
const hasWholeLines = (object: model.FabricObject): object is Text => object instanceof model.FabricText && !object.textAlign.includes("justify");

/** Gives each word a place of its own. SVG viewers draw spaces narrower or wider beside some letters, the canvas never does. */
export const placeWords = (objects: model.FabricObject[]): Undo => undoAll(visibleObjects(objects).filter(hasWholeLines).map(placeWordsOf));

function placeWordsOf(text: Text): Undo {
  const write = text._setSVGTextLineText;
  const styleOf = text.getCompleteStyleDeclaration;
  // A new part of a line begins where these styles differ: so they name their word as well.
  const styleOfWord: typeof styleOf = (line, letter) => {
    const style = styleOf.call(text, line, letter);
    return { ...style, fontFamily: `${style.fontFamily} ${text._textLines[line]!.slice(0, letter).lastIndexOf(" ")}` };
  };
  return override(text, "_setSVGTextLineText", (...line) => {
    const undo = override(text, "getCompleteStyleDeclaration", styleOfWord);
    write.apply(text, line);
    undo();
  });
}
