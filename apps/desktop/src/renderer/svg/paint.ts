import { canvasOf, model } from "@wenucraft/canvas-engine";

/** A colour as it is drawn: black for what is no colour, such as an address that a program would open. */
export function paintOf(colour: string, [name, opacity] = ["fill", "fill-opacity"]): string {
  const [, ctx] = canvasOf(1, 1);
  ctx.fillStyle = colour;
  const drawn = new model.Color(String(ctx.fillStyle));
  // Apart from its opacity: not every program reads both in one.
  return `${name}="${drawn.toRgb()}" ${opacity}="${drawn.getAlpha()}"`;
}

export const isSolidColour = (paint: unknown): boolean => typeof paint === "string" && new model.Color(paint).getAlpha() === 1;

/** The colours of gradients: some programs draw those that the object model writes in black. */
export const withPlainStops = (svg: string): string =>
  svg.replace(/style="stop-color:([^"]*);"/g, (_, colour: string) => paintOf(colour, ["stop-color", "stop-opacity"]));
