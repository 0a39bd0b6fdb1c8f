import { model, withProps } from "@wenucraft/canvas-engine";
import { visibleObjects } from "../members";
import { overrideSvg, type Undo, undoAll } from "../overrides";
import { writeAsPicture } from "../write-as-picture";
import { textToShapes } from "./text-to-shapes";

/**
 * Print stores the letters of many fonts as drawings, and of those, several viewers fill the whole box with a gradient.
 * So letters with one become shapes where their font was prepared for it, and otherwise a picture.
 */
export const outlineGradients = (objects: model.FabricObject[]): Undo =>
  undoAll(
    visibleObjects(objects)
      .filter((object): object is model.FabricText => object instanceof model.FabricText && [object.fill, object.stroke].some((paint) => paint instanceof model.Gradient))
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
  const letters = withProps(text, { fill: "", stroke: null, shadow: null }, () => toSVG.call(text));
  return `<g class="unseen"><style>.unseen *{fill:transparent!important;stroke:none!important}</style>${letters}</g>\n`;
}
