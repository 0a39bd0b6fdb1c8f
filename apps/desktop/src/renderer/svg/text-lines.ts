import { canvasOf, model, withProps } from "@wenucraft/canvas-engine";
import { visibleObjects } from "./members";
import { paintOf } from "./paint";
import { override, type Undo, undoAll } from "./overrides";

const LINES = ["underline", "overline", "linethrough"] as const;

/** What the object model keeps to itself. */
type Text = model.FabricText & { getSvgTextDecoration(): string };
type Gradient = model.Gradient<"linear" | "radial">;

const hasLines = (text: model.FabricText) => LINES.some((line) => model.hasBesideLetters(text, line));

/** Behind letters that are half transparent it would stay solid. */
const hasOwnGround = (text: model.FabricText) => Boolean(text.backgroundColor) || model.hasBesideLetters(text, "textBackgroundColor");

/** Lines under, over and through texts as bars where the page shows them: SVG viewers place, cut and outline them each in their own way. */
export const drawTextLines = (objects: model.FabricObject[]): Undo =>
  undoAll(
    visibleObjects(objects)
      .filter((object): object is Text => object instanceof model.FabricText && (hasLines(object) || (object.opacity < 1 && hasOwnGround(object))))
      .map(drawLines),
  );

function drawLines(text: Text): Undo {
  const letters = text._toSVG;
  const write = () => {
    const shown = `<g opacity="${text.opacity}">\n`;
    // Together: nothing shines through where letters and lines meet.
    return withProps(text, { opacity: 1 }, () => {
      const [ground = "", ...written] = letters.call(text);
      return [shown, ground, barsOf(text, "underline"), ...written, barsOf(text, "overline"), barsOf(text, "linethrough"), "</g>\n"];
    });
  };
  return undoAll([override(text, "getSvgTextDecoration", () => ""), override(text, "_toSVG", write)]);
}

/** What the text draws on a canvas, written down. */
function barsOf(text: model.FabricText, line: (typeof LINES)[number]): string {
  const [, ctx] = canvasOf(1, 1);
  const bars: string[] = [];
  ctx.fillRect = (x, y, width, height) => {
    const toText = ctx.getTransform();
    const corners = [[x, y], [x + width, y], [x + width, y + height], [x, y + height]].map(([x, y]) => toText.transformPoint({ x, y }));
    const paint = typeof ctx.fillStyle === "string" ? paintOf(ctx.fillStyle) : `fill="${nameOf(text.fill as Gradient)}"`;
    bars.push(`<polygon points="${corners.map(({ x, y }) => `${x},${y}`).join(" ")}" ${paint}></polygon>\n`);
  };
  text._renderTextDecoration(ctx, line);
  return bars.join("");
}

/** By which the object model writes it beside the text. */
const nameOf = ({ id }: Gradient) => `url(#SVGID_${model.util.string.escapeXml(String(id))})`;
