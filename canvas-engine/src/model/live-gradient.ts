import { Gradient } from "fabric";

const toLive = Gradient.prototype.toLive;

/** One stop that no canvas takes would end the drawing of the whole page. It is left out, and stays in the record. */
Gradient.prototype.toLive = function (this: Gradient<"linear" | "radial">, context) {
  const stored = this.colorStops;
  this.colorStops = stored
    .filter(({ color, offset }) => Number.isFinite(offset) && CSS.supports("color", color))
    .map(({ color, offset }) => ({ color, offset: Math.min(1, Math.max(0, offset)) }));
  try {
    return toLive.call(this, context);
  } finally {
    this.colorStops = stored;
  }
};
