import type { DesignDocument } from "./document";

/** Whether a design is a short video: by its flag, else by its music, page effects or clips. */
export function isVideoDesign(doc: Partial<DesignDocument> | null | undefined): boolean {
  if (!doc) return false;
  if (typeof doc.video === "boolean") return doc.video;
  if (doc.music) return true;
  return (doc.pages ?? []).some((page) => Boolean(page.effect) || (page.elements ?? []).some((element) => Boolean(element?.videoSrc)));
}
