import type { DesignDocument, PrintUnit, Size } from "./document";

export const PER_INCH: Readonly<Record<PrintUnit, number>> = { in: 1, cm: 2.54, mm: 25.4 };

export function isPrintUnit(unit: unknown): unit is PrintUnit {
  return typeof unit === "string" && Object.hasOwn(PER_INCH, unit);
}

/** The printed size in inches, or null for a design that has none. */
export function printInches(doc: Pick<DesignDocument, "print">): Size | null {
  const print = doc.print;
  if (!print || !isPrintUnit(print.unit) || !(print.width > 0) || !(print.height > 0)) return null;
  return { width: print.width / PER_INCH[print.unit], height: print.height / PER_INCH[print.unit] };
}

/** The pixels that a design for the screen was made for, where its canvas is smaller. */
export function fullPixels({ print, width, height }: Pick<DesignDocument, "print" | "width" | "height">): Size | null {
  if (print?.unit !== "px" || !(Math.min(print.width, print.height) >= 1) || !(Math.max(print.width, print.height) > Math.max(width, height))) return null;
  return { width: Math.round(print.width), height: Math.round(print.height) };
}

/** The trimmed page size for export; a design without a print size counts 96 pixels to the inch. */
export function pdfPageInches(doc: Pick<DesignDocument, "print" | "width" | "height">): Size {
  return printInches(doc) ?? { width: doc.width / 96, height: doc.height / 96 };
}

/** The most pixels that a side of a canvas or of an exported picture may have. */
export const MAX_PICTURE_SIDE = 20_000;

/** How much larger than the canvas a page is drawn to have `dpi` dots to the printed inch. */
export function rasterScaleForDpi(doc: Pick<DesignDocument, "print" | "width">, dpi: number): number | null {
  const inches = printInches(doc);
  if (!inches || !(dpi > 0) || !(doc.width > 0)) return null;
  return (inches.width * dpi) / doc.width;
}
