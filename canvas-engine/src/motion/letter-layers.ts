import { drawOnce } from "../canvas/layered-bitmap";
import { stylePasses } from "../canvas/layered-style";
import { FabricText } from "../model";

type Look = Partial<FabricText>;

/**
 * How a text's letters look one by one: in layers, lowest first, as the text draws them. What lies behind the letters are
 * layers of their own: one letter's outline or shadow would cover the letter before.
 */
export function letterLayers(text: FabricText): Look[] {
  const further = stylePasses(text).map(({ originX, originY, left, top, ...look }) => ({
    ...look,
    objectCaching: false,
    ...(look.shadow && { render: renderOnce }),
  }));
  // From bitmaps if the text is drawn from one: without, outlines show through half transparent letters.
  const objectCaching = further.length === 0 || text.needsItsOwnCache();
  const own = ownLayers(text).map((look) => ({ ...look, objectCaching }));
  return [...further, ...own].map((look) => ({ ...look, zunStyles: {} }));
}

function ownLayers(text: FabricText): Look[] {
  const shadow: Look[] = text.shadow ? [{ render: renderOnce, _setShadow: setShadowAlone }] : [];
  // Through half transparent letters, outlines that are drawn by themselves would show.
  const isOutlinedBehind = text.paintFirst === "stroke" && text.hasStroke() && text.opacity === 1;
  const letters = isOutlinedBehind ? [{ fill: "rgba(0,0,0,0)" }, { stroke: null, strokeWidth: 0, textBackgroundColor: "" }] : [{}];
  return [...shadow, ...letters.map((look) => ({ ...look, shadow: null }))];
}

/** Shadows take long to draw. */
function renderOnce(this: FabricText, ctx: CanvasRenderingContext2D): void {
  drawOnce(this, ctx, (onto) => FabricText.prototype.render.call(this, onto));
}

/** What casts it is drawn far beside the canvas. */
function setShadowAlone(this: FabricText, ctx: CanvasRenderingContext2D): void {
  FabricText.prototype._setShadow.call(this, ctx);
  const away = 4 * ctx.canvas.width;
  ctx.shadowOffsetX += away;
  ctx.setTransform(new DOMMatrix([1, 0, 0, 1, -away, 0]).multiply(ctx.getTransform()));
}
