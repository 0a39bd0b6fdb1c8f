import { filmSize, MAX_PICTURE_SIDE, type Size } from "@wenucraft/design-format";
import type { ExportSize } from "./export-size";

export interface Resolution extends Size {
  label: string;
  /** Dots per inch for print, a multiple of the canvas for screens. */
  value: number;
}

const scaled = ({ width, height }: Size, by: number): Size => ({ width: Math.round(width * by), height: Math.round(height * by) });
const inPixels = ({ width, height }: Size): string => `${width} × ${height} px`;

export function resolutionsOf({ inches, ...canvas }: ExportSize): Resolution[] {
  if (inches) {
    const named = { 150: "150 DPI — draft", 300: "300 DPI — print", 600: "600 DPI" };
    return Object.entries(named).map(([dpi, label]) => ({ label, value: Number(dpi), ...scaled(inches, Number(dpi)) }));
  }
  return [1, 2, 3].map((scale) => {
    const size = scaled(canvas, scale);
    return { label: `${scale}× — ${size.width} px wide`, value: scale, ...size };
  });
}

export const describePixels = (size: Size): string => inPixels(size) + (Math.max(size.width, size.height) > MAX_PICTURE_SIDE ? " — too large" : "");

export const describeVideo = (canvas: Size): string => inPixels(filmSize(canvas));
