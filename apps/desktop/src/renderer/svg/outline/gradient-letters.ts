import { model, withProps } from "@wenucraft/canvas-engine";
import { visibleObjects } from "../members";
import { overrideSvg, type Undo, undoAll } from "../overrides";
import { writeAsPicture } from "../write-as-picture";
import { textToShapes } from "./text-to-shapes";

/**
 * Print puts most fonts into PDFs in a way in which many viewers show a box in place of letters with a gradient.
 * These become shapes where their fonts were prepared for it, and otherwise a picture.
 */
export const outlineGradients = (objects: model.FabricObject[]): Undo =>
  undoAll(
    visibleObjects(objects)
      .filter((object): object is model.FabricText => object instanceof model.FabricText && object.fill instanceof model.Gradient)
      .map((text) =>
        overrideSvg(text, "shapes", (own) => {
          const shapes = textToShapes(own());
          return (shapes.includes("<text") ? writeAsPicture(text) : shapes) + unseen(text);
        }),
      ),
  );

/** The letters once more, for whoever searches or copies them. */
function unseen(text: model.FabricText): string {
  const { toSVG } = text.constructor.prototype as model.FabricText;
  const letters = withProps(text, { fill: "", shadow: null }, () => toSVG.call(text));
  return `<g class="unseen"><style>.unseen *{fill:transparent!important;stroke:none!important}</style>${letters}</g>\n`;
}
