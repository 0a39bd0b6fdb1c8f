import { canvasOf, type model } from "@wenucraft/canvas-engine";
import { rounded } from "./outline/glyphs";

/** The path that a shape draws on a canvas, as SVG path data. `stretch` may scale and move it. */
export function drawnPath(object: model.FabricObject, stretch: DOMMatrix): string {
  const [, ctx] = canvasOf(1, 1);
  ctx.setTransform(stretch);
  let path: string[] = [];
  const add = (command: string, ...places: number[]) => {
    const { a, d, e, f } = ctx.getTransform();
    path.push(command + places.map((place, i) => rounded(i % 2 === 0 ? place * a + e : place * d + f)).join(" "));
  };
  ctx.beginPath = () => void (path = []);
  ctx.moveTo = (x, y) => add("M", x, y);
  ctx.lineTo = (x, y) => add("L", x, y);
  ctx.quadraticCurveTo = (...places) => add("Q", ...places);
  ctx.bezierCurveTo = (...places) => add("C", ...places);
  ctx.closePath = () => void path.push("Z");
  ctx.arc = (x, y, radius, from, to, isBack = false) => {
    const whole = 2 * Math.PI;
    const way = isBack ? from - to : to - from;
    const turn = (isBack ? -1 : 1) * (way >= whole ? whole : ((way % whole) + whole) % whole);
    const { a, d } = ctx.getTransform();
    const at = (angle: number) => [x + radius * Math.cos(angle), y + radius * Math.sin(angle)] as const;
    add(path.length > 0 ? "L" : "M", ...at(from));
    // SVG has no arc that ends where it began.
    for (const part of [0.5, 1]) add(`A${rounded(radius * a)} ${rounded(radius * d)} 0 0 ${isBack ? 0 : 1} `, ...at(from + part * turn));
  };
  object._render(ctx);
  return path.join("");
}
