import type { FabricImage } from "../../model";

interface Size {
  width: number;
  height: number;
}

/** A clip's element has the size of its box, not of its film. */
export function sourceSize(source: FabricImage["_element"] | undefined): Size {
  if (source instanceof HTMLVideoElement && source.videoWidth) return { width: source.videoWidth, height: source.videoHeight };
  if (source instanceof HTMLImageElement) return { width: source.naturalWidth || source.width, height: source.naturalHeight || source.height };
  return { width: source?.width ?? 0, height: source?.height ?? 0 };
}

/** The share of its pixels that a picture needs where it is drawn so many times as wide and as high as its box. */
export const pixelsWanted = (picture: FabricImage, { width, height }: Size, across: number, down: number): number =>
  Math.max(across * Math.max(1, picture.width / width), down * Math.max(1, picture.height / height));

/** The same where a context draws it. */
export function pixelsShown(picture: FabricImage, source: Size, ctx: CanvasRenderingContext2D): number {
  const { a, b, c, d } = ctx.getTransform();
  return pixelsWanted(picture, source, Math.hypot(a, b), Math.hypot(c, d));
}

/** The part of its source that a picture shows, stretched over its box: a smaller box is a crop, a larger one shows all of it. */
export function windowOf(picture: FabricImage, source: Size): Size & { x: number; y: number } {
  const fx = picture["_filterScalingX"] || 1;
  const fy = picture["_filterScalingY"] || 1;
  return {
    x: Math.max(0, (Number(picture.cropX) || 0) * fx),
    y: Math.max(0, (Number(picture.cropY) || 0) * fy),
    width: Math.min(source.width, Number(picture.width) * fx),
    height: Math.min(source.height, Number(picture.height) * fy),
  };
}
