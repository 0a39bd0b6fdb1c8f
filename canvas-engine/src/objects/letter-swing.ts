import { type FabricText, Point, TextPath } from "../model";
import { keptDrawings } from "../util/kept-drawings";
import { canvasOf } from "../util/surface";
import { withProps } from "../util/with-props";

const measured = keptDrawings(() => new WeakMap<string[][], Point>());
const surface = keptDrawings(() => canvasOf(1, 1)[1]);

/** How far a text may show something beyond its box, across and down, in its own units: half a letter in any case, and long swashes whole. */
export function swingOf(text: FabricText): Point {
  // A text that is measured anew has other lines.
  const lines = text._textLines;
  const known = measured().get(lines) ?? beyondBox(text);
  measured().set(lines, known);
  return known;
}

function beyondBox(text: FabricText): Point {
  const box = new Point(text.width / 2, text.height / 2);
  const { left, top, right, bottom } = text instanceof TextPath ? text.lettersBox : { left: 0, top: 0, right: 0, bottom: 0 };
  const lines = box.max(new Point(Math.max(-left, right), Math.max(-top, bottom)));
  return lines.scalarAdd(text.fontSize / 2).max(inkOf(text)).subtract(box);
}

/** Draws the letters where nothing is kept but how far they reach from the text's middle. Their colours may change later: here, all have one. */
function inkOf(text: FabricText): Point {
  const ctx = surface();
  let farthest = new Point();
  ctx.fillText = (letters, x, y) => {
    const ink = ctx.measureText(letters);
    const place = ctx.getTransform();
    for (const across of [x - ink.actualBoundingBoxLeft, x + ink.actualBoundingBoxRight]) {
      for (const down of [y - ink.actualBoundingBoxAscent, y + ink.actualBoundingBoxDescent]) {
        const corner = place.transformPoint({ x: across, y: down });
        farthest = farthest.max({ x: Math.abs(corner.x), y: Math.abs(corner.y) });
      }
    }
  };
  withProps(text, { fill: "#000000" }, () => text._render(ctx));
  return farthest;
}
