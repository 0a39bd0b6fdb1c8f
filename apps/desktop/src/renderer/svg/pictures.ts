import { effectsOf, isPattern, isPicture, isText, layersOf, model, pictureEffects, pictureScale, TEXT_TYPES } from "@wenucraft/canvas-engine";
import { blends } from "./blend-modes";
import { writeAsPicture } from "./write-as-picture";
import { membersOf, outermost } from "./members";
import { overrideSvg, type Undo, undoAll } from "./overrides";
import { isSolidColour } from "./paint";
import { hidesWhatIsBeneath, writeOnTop } from "./photo-on-top";

type FabricObject = model.FabricObject;

declare global {
  /** How many elements the last SVG holds as pictures because a text masks them. */
  var __rasterisedForPdf: number | undefined;
}

export function rasteriseTextMasked(canvas: model.StaticCanvas, multiplier = pictureScale()): Undo {
  const masked = outermost(canvas.getObjects(), ({ clipPath }) => clipPath !== undefined && TEXT_TYPES.has(clipPath.type));
  globalThis.__rasterisedForPdf = masked.length;
  return undoAll(masked.map((object) => drawInstead(object, multiplier)));
}

/**
 * Elements whose effects or masks have no counterpart in SVG become pictures. `shadowsApart`: these are written beneath what casts them.
 * A machine can't cut pictures: for it, shapes and drawings do without their effects.
 */
export function rasteriseUnserialisable(objects: FabricObject[], shadowsApart: boolean, isForMachine: boolean, multiplier = pictureScale()): Undo {
  const staysShape = (object: FabricObject) => isForMachine && !object.clipPath && !(object instanceof model.FabricImage);
  return undoAll(outermost(objects, (object) => !staysShape(object) && becomesPicture(object, shadowsApart)).map((object) => drawInstead(object, multiplier)));
}

export const becomesPicture = (object: FabricObject, shadowsApart = false): boolean =>
  hasEffects(object) || isPaintedWithPicture(object) || showsItsShadow(object, shadowsApart) || (object.clipPath !== undefined && !cutsAlongOutline(object.clipPath));

/** An element that can't be drawn by itself keeps its SVG. */
export function drawInstead(object: FabricObject, multiplier?: number): Undo {
  const write = hidesWhatIsBeneath(object) && (!object.clipPath || cutsAlongOutline(object.clipPath)) ? writeOnTop : writeAsPicture;
  return overrideSvg(object, "picture", (own) => {
    try {
      return write(object, multiplier);
    } catch (reason) {
      console.warn("written as it is:", reason);
      return own();
    }
  });
}

const hasEffects = (object: FabricObject) =>
  Boolean(isPattern(object) ? effectsOf(object.zunStyles) : pictureEffects(object)) || (isPicture(object) && layersOf(object).strokes.length > 0);

/** Other programs place the picture in another way, and some cover the whole page with it. Only a shape's fill looks alike everywhere. */
const isPaintedWithPicture = ({ fill, stroke, type }: FabricObject) =>
  stroke instanceof model.Pattern || (fill instanceof model.Pattern && (TEXT_TYPES.has(type) || Boolean(fill.patternTransform)));

/** In SVG a shadow is cut off with what casts it, and isn't to be seen through it. Half transparent texts stay texts all the same. */
const showsItsShadow = (object: FabricObject, shadowsApart: boolean) =>
  castsShadow(object) &&
  // A picture's border and its pixels would each cast one.
  (object.clipPath !== undefined || (!shadowsApart && !isText(object) && object.opacity < 1) || (object instanceof model.FabricImage && Boolean(object.stroke)) || (hidesWhatIsBeneath(object) && !blends(object)));

export const castsShadow = (object: FabricObject) => Boolean(object.shadow) || layersOf(object).shadows.length > 0;

/** SVG masks know shapes only: neither pixels, nor what lies outside a shape, nor how opaque the members of a group are, nor that one takes away from others. */
export const cutsAlongOutline = (mask: model.BaseFabricObject): boolean =>
  !mask.inverted && !mask.clipPath && !(mask instanceof model.FabricImage) && !TEXT_TYPES.has(mask.type) && membersOf(mask as FabricObject).every(isSolid);

const isSolid = (member: FabricObject): boolean =>
  cutsAlongOutline(member) && !member.stroke && member.globalCompositeOperation !== "destination-out" && (membersOf(member).length > 0 || isSolidColour(member.fill));
