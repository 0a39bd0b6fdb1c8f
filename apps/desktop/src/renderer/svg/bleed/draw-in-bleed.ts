import { canvasOf, type model, withProps } from "@wenucraft/canvas-engine";
import { override, type Undo, undoAll } from "../overrides";
import { type Ending, ringAround } from "./endings";

/** Once shapes are spread: on a drawing surface, pictures that end at the cut lie on larger ones. */
export const drawInBleed = (endings: Ending[], canvas: model.Canvas, bleed: number): Undo =>
  undoAll(endings.filter(({ kind }) => kind !== "shape").map((ending) => drawOnLarger(ending, canvas, bleed)));

export function drawOnLarger({ element, larger, kind }: Ending, canvas: model.Canvas, bleed: number): Undo {
  const { zun_canvas_width: w, zun_canvas_height: h } = canvas;
  const { render } = element;
  const draw = (ctx: CanvasRenderingContext2D) => {
    ctx.save();
    if (kind === "frame") ctx.clip(new Path2D(ringAround(canvas, bleed)));
    ctx.transform(...larger);
    render.call(element, ctx);
    ctx.restore();
    ctx.save();
    if (kind === "drawing") ctx.clip(new Path2D(`M0 0H${w}V${h}H0Z`));
    render.call(element, ctx);
    ctx.restore();
  };
  return override(element, "render", (ctx) => {
    const { opacity, globalCompositeOperation } = element;
    if (kind !== "frame" && opacity === 1 && globalCompositeOperation === "source-over") return draw(ctx);
    // Else the two would show through each other.
    const [surface, onto] = canvasOf(ctx.canvas.width, ctx.canvas.height);
    onto.setTransform(ctx.getTransform());
    // Where both end within a pixel, they add up to a whole one.
    withProps(element, { opacity: 1, globalCompositeOperation: kind === "frame" ? "lighter" : "source-over" }, () => draw(onto));
    ctx.save();
    ctx.resetTransform();
    ctx.globalAlpha *= opacity;
    ctx.globalCompositeOperation = globalCompositeOperation;
    ctx.drawImage(surface, 0, 0);
    ctx.restore();
  });
}
