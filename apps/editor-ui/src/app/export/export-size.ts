import type { PageDesign } from "@wenucraft/bridge";
import { fullPixels, isVideoDesign, printInches, type Size, timelineSeconds, USUAL_BLEED } from "@wenucraft/design-format";

/** What the export menu has to know of a design's size. */
export interface ExportSize extends Size {
  /** The printed size; null for a design made for screens. */
  inches: Size | null;
  /** The pixels that a design for screens was made for, where its canvas is smaller. */
  full: Size | null;
  /** Only for a video that this host can record. */
  motion: { seconds: number; /** The soundtrack's name. */ music: string | null } | null;
  pageCount: number;
  /** Inches on each side. */
  bleed: number;
}

export function exportSizeOf(design: PageDesign, canRecord: boolean): ExportSize {
  const { width, height, pages, music, bleed_value: bleed } = design;
  return {
    width,
    height,
    inches: printInches(design),
    full: fullPixels(design),
    motion: canRecord && isVideoDesign(design) ? { seconds: timelineSeconds(design), music: music?.url ? music.name || "included" : null } : null,
    pageCount: pages.length,
    bleed: bleed && bleed > 0 ? bleed : USUAL_BLEED,
  };
}
