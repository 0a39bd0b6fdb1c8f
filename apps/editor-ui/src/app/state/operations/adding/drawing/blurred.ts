import { canvasOf, model, withMembers } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../../editing/editing";
import { growthOf } from "./place";
import type { Reading } from "./reading";
import { namedIn } from "./references";

/** Less than anybody sees, in a drawing of a hundred units. */
const HAIR = 0.1;

/** On each side of a picture. */
const MOST_PIXELS = 1000;

/** No shape of a design has soft edges, so what is blurred in a drawing, as shadows are, becomes a picture. */
export function blurred(element: SVGGraphicsElement, parts: PageObject[], reading: Reading): PageObject[] {
  const filter = namedIn(getComputedStyle(element).filter, element);
  const steps = [...(filter?.children ?? [])];
  const blur = steps.pop();
  // Some programs lay what they blur on an empty ground first. Of what cuts something else, only the shape counts.
  if (!blur || reading.open.length > 0) return parts;
  if (blur.localName !== "feGaussianBlur" || !steps.every(({ localName }) => /^fe(Flood|Blend)$/.test(localName))) {
    reading.missing.add("effects");
    return parts;
  }
  const reach = (blur as SVGFEGaussianBlurElement).stdDeviationX.baseVal * growthOf(reading.place(element));
  if (reach < HAIR) return parts;
  const whole = new model.Group(parts);
  // Drawn only once, hardly any needs a surface of its own.
  for (const part of withMembers([whole])) part.objectCaching = part.opacity < 1;
  const margin = Math.ceil(3 * reach);
  const [width, height] = [whole.width, whole.height].map((side) => Math.ceil(side) + 2 * margin) as [number, number];
  // The softer an edge is, the fewer pixels it needs.
  const fineness = Math.min(5 / Math.max(1, reach), MOST_PIXELS / Math.max(width, height));
  const sharp = whole.toCanvasElement({ left: -margin, top: -margin, width, height, multiplier: fineness, enableRetinaScaling: false });
  const [soft, ctx] = canvasOf(sharp.width, sharp.height);
  ctx.filter = `blur(${reach * fineness}px)`;
  ctx.drawImage(sharp, 0, 0);
  const picture = new model.FabricImage(soft, { strokeWidth: 0, scaleX: 1 / fineness, scaleY: 1 / fineness });
  picture.setPositionByOrigin(whole.getCenterPoint(), "center", "center");
  picture.setCoords();
  return [picture];
}

/** A canvas would be packed anew with every step on the page. */
export async function keepPicture(part: PageObject): Promise<void> {
  if (part instanceof model.FabricImage && part.getElement() instanceof HTMLCanvasElement) {
    // Less than the whole where it is cut.
    const { width, height } = part;
    await part.setSrc(part.getSrc());
    part.set({ width, height });
  }
  if (part.clipPath) await Promise.all(withMembers([part.clipPath as PageObject]).map(keepPicture));
}
