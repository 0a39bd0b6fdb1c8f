import { canvasOf, type model, withProps } from "@wenucraft/canvas-engine";
import { override, overrideSvg, type Undo, undoAll } from "../overrides";
import { writeAsPicture } from "../write-as-picture";
import { type Ending, endingAtCut } from "./endings";

/** Once shapes are spread: pictures that end at the cut lie on larger ones. */
export const writeInBleed = (canvas: model.Canvas, bleed: number): Undo =>
  undoAll(endingAtCut(canvas, bleed).map((ending) =>
    overrideSvg(ending.element, (own) => {
      const { element, larger, ring } = ending;
      if (ring) return frameInBleed(ending, canvas, bleed);
      const markup = withProps(element, { opacity: 1 }, own);
      return `<g opacity="${element.opacity}"><g transform="matrix(${larger.join(" ")})">${markup}</g>\n${markup}</g>\n`;
    }),
  ));

/** The same on a drawing surface. */
export const drawInBleed = (canvas: model.Canvas, bleed: number): Undo => undoAll(endingAtCut(canvas, bleed).map(drawOnLarger));

function drawOnLarger({ element, larger, ring }: Ending): Undo {
  const { render } = element;
  const draw = (ctx: CanvasRenderingContext2D) => {
    ctx.save();
    if (ring) ctx.clip(new Path2D(ring));
    ctx.transform(...larger);
    render.call(element, ctx);
    ctx.restore();
    render.call(element, ctx);
  };
  return override(element, "render", (ctx) => {
    const { opacity, globalCompositeOperation } = element;
    if (!ring && opacity === 1 && globalCompositeOperation === "source-over") return draw(ctx);
    // Else the two would show through each other.
    const [surface, onto] = canvasOf(ctx.canvas.width, ctx.canvas.height);
    onto.setTransform(ctx.getTransform());
    // Where both end within a pixel, they add up to a whole one.
    withProps(element, { opacity: 1, globalCompositeOperation: ring ? "lighter" : "source-over" }, () => draw(onto));
    ctx.save();
    ctx.resetTransform();
    ctx.globalAlpha *= opacity;
    ctx.globalCompositeOperation = globalCompositeOperation;
    ctx.drawImage(surface, 0, 0);
    ctx.restore();
  });
}

/** A picture that is see-through in places can't lie on another; beside each other, all but their pixels would leave a line. */
function frameInBleed(ending: Ending, canvas: model.Canvas, bleed: number): string {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const area = { left: -bleed, top: -bleed, width: w + 2 * bleed, height: h + 2 * bleed };
  const undo = drawOnLarger(ending);
  try {
    return withProps(ending.element, { canvas }, () => writeAsPicture(ending.element, undefined, undefined, area));
  } finally {
    undo();
  }
}
