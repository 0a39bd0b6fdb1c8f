import type { model } from "@wenucraft/canvas-engine";

export type Filter = model.FabricImage["filters"][number];

/** The filters that the editor makes. What stands in `AFTER` goes over the finished picture, whatever else was done to it. */
const AFTER = ["BlendColor", "ImageStroke"];
const MANAGED = ["Brightness", "Contrast", "Saturation", "HueRotation", "Sepia", "Blur", ...AFTER];

/** Filters that came with a design, and a blended picture: the editor's own are made anew around them. */
export const isKept = (filter: Filter | null): filter is Filter => filter !== null && !MANAGED.includes(filter.type);

export const isBlend = (filter: Filter | null) => filter?.type === "BlendImage";

/** Puts a blended picture in its place, instead of an earlier one. */
export function withBlend(filters: Filter[], blend: Filter): Filter[] {
  const others = filters.filter((filter) => filter && !isBlend(filter));
  const place = others.findIndex(({ type }) => AFTER.includes(type));
  return others.toSpliced(place < 0 ? others.length : place, 0, blend);
}
