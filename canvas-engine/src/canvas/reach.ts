import { effectsOf } from "../lib/picture-effects/picture-effects";
import { type FabricObject, FabricText, Group } from "../model";
import { swingOf } from "../objects/letter-swing";
import { isPicture } from "../util/kinds";
import { strokeOutward } from "../util/surface";
import { layersOf } from "./style-layers";

/** How far what an object shows may reach beyond its box, in page units. */
export function reachOf(object: FabricObject): number {
  const { x, y } = object.getObjectScaling();
  const scale = Math.max(x, y);
  const { strokes, shadows } = layersOf(object);
  const own = object.shadow;
  const widths = [object.stroke ? object.strokeWidth : 0, effectsOf(object.zunStyles)?.stroke?.width ?? 0, ...strokes.map(({ width }) => width)];
  // Sharp corners of an outline stand out further than it is wide, and it may keep its width in a small element. A picture's is round, and scaled with it.
  const outline = strokeOutward(Math.max(...widths)) * (isPicture(object) && !object.stroke ? 1 : object.strokeMiterLimit * Math.max(1, 1 / scale));
  const drops = [
    ...shadows.map((shadow) => blurred(shadow) * scale),
    ...(own ? [blurred({ x: own.offsetX, y: own.offsetY, blur: own.blur }) * (own.nonScaling ? 1 : scale)] : []),
  ];
  // Letters may swing out of their line.
  const swing = object instanceof FabricText ? swingOf(object) : { x: 0, y: 0 };
  const members = object instanceof Group ? object.getObjects() : [];
  return Math.max(0, ...members.map(reachOf), (outline + Math.max(swing.x, swing.y)) * scale + Math.max(0, ...drops));
}

const blurred = ({ x, y, blur }: { x: number; y: number; blur: number }) => Math.max(Math.abs(x), Math.abs(y)) + 1.5 * blur;
