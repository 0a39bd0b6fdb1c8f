import { model, withProps } from "@wenucraft/canvas-engine";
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

/** Moves the letters of texts along a path to where the page shows them. Other programs than browsers may open an SVG that isn't for print. */
export const placeLettersOnPaths = (objects: model.FabricObject[], forPrint: boolean): Undo =>
  undoAll(visibleObjects(objects).filter((object): object is PathText => "path" in object && "pathAlign" in object && Boolean(object.path)).flatMap((text) => [placeLetters(text), turnAlone(text, forPrint), leaveOutLine(text)]));

function placeLetters(text: PathText): Undo {
  const write = text._createTextCharSpan;
  // SVG places letters by their baseline only.
  return override(text, "_createTextCharSpan", (letter, style, left, top, box) => write.call(text, letter, style, left, top, model.onBaseline(text, box, style)));
}

const TURNED = /^<tspan x="([^"]*)" y="([^"]*)"[^>]* rotate="([^"]*)"/;
/** With more than one letter. */
const TURNED_WORD = new RegExp(`${TURNED.source}[^>]*>[^<&]{2,}<`);

/** A gradient runs across all letters, and would turn with each. */
const hasGradient = ({ fill, stroke }: PathText) => [fill, stroke].some((paint) => paint && typeof paint === "object");

/** Within a text, SVG turns letter by letter, which tears Arabic words apart, and the image viewers of Linux desktops turn none: each such span becomes a text that is turned as a whole. */
function turnAlone(text: PathText, forPrint: boolean): Undo {
  const write = text._wrapSVGTextAndBg;
  return override(text, "_wrapSVGTextAndBg", ({ textSpans, textBgRects }) => {
    // In print, they become shapes, which turn without their gradient.
    if (forPrint && hasGradient(text)) return write.call(text, { textSpans, textBgRects });
    const turned = forPrint || hasGradient(text) ? TURNED_WORD : TURNED;
    const letters = textSpans.filter((span) => !turned.test(span));
    const words = withProps(text, { opacity: 1 }, () => textSpans.flatMap((span) => {
      const [, x, y, angle] = turned.exec(span) ?? [];
      if (angle === undefined) return [];
      const markup = write.call(text, { textSpans: [span.replace(` rotate="${angle}"`, "")], textBgRects: [] }).join("");
      return [markup.replace("<text ", `<text transform="rotate(${angle} ${x} ${y})" `)];
    }));
    // Half transparent letters that overlap are no darker there.
    const together = text.opacity < 1 && words.length > 0 ? [`<g opacity="${text.opacity}">\n`, ...words, "</g>\n"] : words;
    return [...(letters.length > 0 ? write.call(text, { textSpans: letters, textBgRects }) : [textBgRects.join("")]), ...together];
  });
}

/** Nobody sees the line that a text runs along, but a machine would cut it. */
const leaveOutLine = ({ path }: PathText): Undo => (path.hasFill() || path.hasStroke() ? () => {} : override(path, "_createBaseSVGMarkup", () => ""));
