import type { model } from "@wenucraft/canvas-engine";
import type { PageObject } from "../../editing/editing";

/** A stored picture that a person has chosen. */
export interface ChosenPicture {
  url: string;
  name: string;
  mime: string;
}

/** What may still be chosen; null when the person thinks better of it. */
export type Choice = ChosenPicture | null | Promise<ChosenPicture | null>;

/** A photo, a drawing, an animated picture or a clip; a repeated picture is a pattern. */
export const isImage = (object: PageObject | null | undefined): object is model.FabricImage => object?.type === "image" && "_originalElement" in object;

/** The size of the picture's own file; none for what has no size yet. */
export function fileSize({ _originalElement: source }: model.FabricImage): { width: number; height: number } | null {
  const { naturalWidth = 0, naturalHeight = 0, videoWidth = 0, videoHeight = 0 } = (source ?? {}) as Partial<HTMLImageElement & HTMLVideoElement>;
  const width = naturalWidth || videoWidth || source?.width;
  const height = naturalHeight || videoHeight || source?.height;
  return width && height ? { width, height } : null;
}
