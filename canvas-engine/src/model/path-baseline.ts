import type { FabricText, GraphemeBBox, TextStyleDeclaration } from "fabric";
import { canvasOf } from "../util/surface";

/** A letter's place along its text's path, by its baseline: it may run beside the path. */
export function onBaseline(text: FabricText, letter: GraphemeBBox, style: TextStyleDeclaration): GraphemeBBox {
  const { renderLeft = 0, renderTop = 0, angle = 0 } = letter;
  const drop = baselineBelowPath(text, style);
  return { ...letter, renderLeft: renderLeft - Math.sin(angle) * drop, renderTop: renderTop + Math.cos(angle) * drop };
}

export function baselineBelowPath(text: FabricText, style: TextStyleDeclaration = {}): number {
  const [, ctx] = canvasOf(1, 1);
  const ascent = () => ctx.measureText("H").actualBoundingBoxAscent;
  text._setTextStyles(ctx, style);
  const onPath = ascent();
  ctx.textBaseline = "alphabetic";
  return ascent() - onPath;
}
