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
