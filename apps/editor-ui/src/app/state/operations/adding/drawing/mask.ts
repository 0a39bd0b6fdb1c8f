import { canvasOf, model, withMembers } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { groundOf, type Reading, partsOn } from "./reading";

type Paint = PageObject["fill"];

/** The lighter a mask is somewhere, the more is shown there. */
export function maskOf(source: SVGMaskElement, element: SVGGraphicsElement, reading: Reading): PageObject {
  const read = () => partsOn(element, source, groundOf(element, source.maskContentUnits), reading);
  const parts = read();
  // Drawing programs make all of a mask white with a filter.
  if (getComputedStyle(source).maskType === "alpha" || source.querySelector("[filter]")) return new model.Group(parts);
  // A darker part takes away what it lies on.
  let holes: PageObject[] | undefined;
  return new model.Group(parts.flatMap((part, at) => {
    const lights = painted(part).flatMap((member) => (member instanceof model.FabricImage ? [0.5] : [member.fill, member.stroke].filter(Boolean).map(lightOf)));
    const hole = lights.every((light) => light > 0.99) ? [] : (holes ??= read()).slice(at, at + 1).map(asHole);
    return lights.every((light) => light < 0.01) ? hole : [...hole, asLight(part)];
  }));
}

/** A group has a colour that nobody sees. */
const painted = (part: PageObject) => withMembers([part]).filter((member) => !(member instanceof model.Group));

function asHole(part: PageObject): PageObject {
  for (const member of painted(part)) member.set({ globalCompositeOperation: "destination-out" });
  return part;
}

function asLight(part: PageObject): PageObject {
  for (const member of painted(part)) {
    member.set({ globalCompositeOperation: "lighter", fill: asOpaqueAsLight(member.fill), stroke: asOpaqueAsLight(member.stroke) });
    if (member instanceof model.FabricImage) member.setElement(pictureAsOpaqueAsLight(member.getElement()), member);
  }
  return part;
}

function lightOf(paint: Paint): number {
  if (typeof paint !== "string") return 0.5;
  const [red, green, blue] = new model.Color(paint).getSource();
  return brightness(red, green, blue);
}

function asOpaqueAsLight(paint: Paint): Paint {
  if (paint instanceof model.Gradient) for (const stop of paint.colorStops) stop.color = asOpaqueAsLight(stop.color) as string;
  if (typeof paint !== "string") return paint;
  const colour = new model.Color(paint);
  return colour.setAlpha(colour.getAlpha() * lightOf(paint)).toRgba();
}

function pictureAsOpaqueAsLight(picture: ReturnType<model.FabricImage["getElement"]>): HTMLCanvasElement {
  const [canvas, ctx] = canvasOf(picture.width, picture.height);
  ctx.drawImage(picture, 0, 0);
  const pixels = ctx.getImageData(0, 0, canvas.width, canvas.height);
  const { data } = pixels;
  for (let at = 0; at < data.length; at += 4) data[at + 3]! *= brightness(data[at]!, data[at + 1]!, data[at + 2]!);
  ctx.putImageData(pixels, 0, 0);
  return canvas;
}

const brightness = (red: number, green: number, blue: number) => (0.2125 * red + 0.7154 * green + 0.0721 * blue) / 255;
