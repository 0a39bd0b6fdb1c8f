import { BaseFabricObject, FabricText, Gradient, Pattern } from "../../model";
import type { Hook } from "../../util/install-once";

type Context = CanvasRenderingContext2D;

/** A stroke painted with a repeated picture shows the picture at its own size, however far the element is scaled. */
export const StrokePatternHook: Hook = {
  hook() {
    const { _setStrokeStyles: setStroke } = BaseFabricObject.prototype;
    BaseFabricObject.prototype._setStrokeStyles = function (ctx, style) {
      const before = style.stroke instanceof Gradient && scaleOf(ctx);
      setStroke.call(this, ctx, style);
      if (before) keepWidth(ctx, before / scaleOf(ctx));
      // A uniform stroke is drawn without the element's scale.
      if (!this.strokeUniform) undoScale(this, ctx, style.stroke);
    };

    const { _setStrokeStyles: setTextStroke } = FabricText.prototype;
    FabricText.prototype._setStrokeStyles = function (ctx, style) {
      const offsets = setTextStroke.call(this, ctx, style);
      undoScale(this, ctx, style.stroke);
      return offsets;
    };
  },
};

const scaleOf = (ctx: Context) => {
  const { a, b } = ctx.getTransform();
  return Math.hypot(a, b) || 1;
};

/** The object model lays some gradients onto a context of another scale, where the stroke would be as much thinner. */
function keepWidth(ctx: Context, factor: number) {
  ctx.lineWidth *= factor;
  ctx.lineDashOffset *= factor;
  ctx.setLineDash(ctx.getLineDash().map((length) => length * factor));
}

function undoScale(object: BaseFabricObject, ctx: Context, stroke: unknown) {
  if (!(stroke instanceof Pattern) || stroke !== object.stroke) return;
  const paint = ctx.strokeStyle;
  const [scaleX, scaleY] = [object.scaleX, object.scaleY].map((scale) => Math.abs(scale) || 1);
  if (!(paint instanceof CanvasPattern) || (isOne(scaleX) && isOne(scaleY))) return;
  const own = new DOMMatrix(stroke.patternTransform ?? undefined);
  paint.setTransform(new DOMMatrix().scale(1 / scaleX, 1 / scaleY).multiply(own));
  ctx.strokeStyle = paint;
}

const isOne = (scale: number) => Math.abs(scale - 1) < 0.001;
