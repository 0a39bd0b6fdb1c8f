import type { DesignDocument, DesignPage, Size } from "./document";

/** Whether a design is a short video: by its flag, else by its music, page effects or clips. */
export function isVideoDesign(doc: Partial<DesignDocument> | null | undefined): boolean {
  if (!doc) return false;
  if (typeof doc.video === "boolean") return doc.video;
  if (doc.music) return true;
  return (doc.pages ?? []).some((page) => Boolean(page.effect) || (page.elements ?? []).some((element) => Boolean(element?.videoSrc)));
}

const DEFAULT_PAGE_SECONDS = 3;

/** How long a page plays. */
export function pageSeconds(page: Pick<DesignPage, "time"> | null | undefined): number {
  const seconds = Number(page?.time);
  return seconds > 0 && Number.isFinite(seconds) ? seconds : DEFAULT_PAGE_SECONDS;
}

/** How long pages play one after another. Sums of tenths leave a long tail of digits, which goes. */
export const timelineSeconds = ({ pages }: { pages: Pick<DesignPage, "time">[] }): number =>
  Math.round(pages.reduce((sum, page) => sum + pageSeconds(page), 0) * 100) / 100;

const FILM_SHORT_SIDE = 1080;

/** A film's pixels: small designs grow, and encoders want even sides. */
export function filmSize({ width, height }: Size, shortSide = FILM_SHORT_SIDE): Size {
  const by = Math.max(1, shortSide / Math.min(width, height));
  const even = (side: number) => 2 * Math.max(1, Math.round((side * by) / 2));
  return { width: even(width), height: even(height) };
}
