import type { FabricText, TextStyleDeclaration } from "fabric";
import { canvasOf } from "../util/surface";

/** How far the baseline of a text's letters, or of one with a style of its own, lies below the path that they run along. */
export function baselineBelowPath(text: FabricText, style?: TextStyleDeclaration): number {
  const [, ctx] = canvasOf(1, 1);
  const ascent = () => ctx.measureText("H").actualBoundingBoxAscent;
  text._setTextStyles(ctx, style);
  const onPath = ascent();
  ctx.textBaseline = "alphabetic";
  return ascent() - onPath;
}
