import { Gradient } from "fabric";
import { isColour } from "../util/colour";
import { withProps } from "../util/with-props";

const { toLive, toSVG } = Gradient.prototype;

/** One stop that no canvas takes would end the drawing of the whole page. It is left out, in files as well, and stays in the record. */
function drawnStops({ colorStops }: Gradient<"linear" | "radial">) {
  return colorStops
    .filter(({ color, offset }) => Number.isFinite(offset) && isColour(color))
    .map(({ color, offset }) => ({ color, offset: Math.min(1, Math.max(0, offset)) }));
}

Object.assign(Gradient.prototype, {
  toLive(this: Gradient<"linear" | "radial">, ...args: Parameters<typeof toLive>) {
    return withProps(this, { colorStops: drawnStops(this) }, () => toLive.apply(this, args));
  },
  toSVG(this: Gradient<"linear" | "radial">, ...args: Parameters<typeof toSVG>) {
    return withProps(this, { colorStops: drawnStops(this) }, () => toSVG.apply(this, args));
  },
});
