import { model } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { override, type Undo, undoAll } from "./overrides";

/** What the object model keeps to itself. */
interface SvgParts {
  textSpans: string[];
  textBgRects: string[];
}
type LetterBox = model.FabricText["__charBounds"][number][number];
type PathText = model.FabricText & {
  path: model.Path;
  _createTextCharSpan(letter: string, style: model.TextStyleDeclaration, left: number, top: number, box: LetterBox): string;
  _wrapSVGTextAndBg(parts: SvgParts): string[];
};

/** Moves the letters of texts along a path to where the page shows them. */
export const placeLettersOnPaths = (objects: model.FabricObject[]): Undo =>
  undoAll(visibleObjects(objects).filter((object): object is PathText => "path" in object && "pathAlign" in object && Boolean(object.path)).flatMap((text) => [placeLetters(text), turnWords(text), leaveOutLine(text)]));

function placeLetters(text: PathText): Undo {
  const write = text._createTextCharSpan;
  // SVG places letters by their baseline only.
  return override(text, "_createTextCharSpan", (letter, style, left, top, box) => write.call(text, letter, style, left, top, model.onBaseline(text, box, style)));
}

/** A span that is turned, with more than one letter. */
const TURNED_WORD = /^<tspan x="([^"]*)" y="([^"]*)"[^>]* rotate="([^"]*)"[^>]*>[^<&]{2,}</;

/** SVG turns letter by letter, and would tear Arabic words apart: each becomes a text that is turned as a whole. */
function turnWords(text: PathText): Undo {
  const write = text._wrapSVGTextAndBg;
  return override(text, "_wrapSVGTextAndBg", ({ textSpans, textBgRects }) => {
    const letters = textSpans.filter((span) => !TURNED_WORD.test(span));
    const words = textSpans.flatMap((span) => {
      const [, x, y, angle] = TURNED_WORD.exec(span) ?? [];
      if (angle === undefined) return [];
      const markup = write.call(text, { textSpans: [span.replace(` rotate="${angle}"`, "")], textBgRects: [] }).join("");
      return [markup.replace("<text ", `<text transform="rotate(${angle} ${x} ${y})" `)];
    });
    return [...(letters.length > 0 ? write.call(text, { textSpans: letters, textBgRects }) : [textBgRects.join("")]), ...words];
  });
}

/** Nobody sees the line that a text runs along, but a machine would cut it. */
const leaveOutLine = ({ path }: PathText): Undo => (path.hasFill() || path.hasStroke() ? () => {} : override(path, "_createBaseSVGMarkup", () => ""));
