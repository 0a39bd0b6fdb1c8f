import { MAX_PICTURE_SIDE, type Size } from "@wenucraft/design-format";
import type { ExportSize } from "./export-size";

const VIDEO_SHORT_SIDE = 1080;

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

/** What the recorder makes of a canvas: encoders want even sides. */
export function describeVideo(canvas: Size): string {
  const by = Math.max(1, VIDEO_SHORT_SIDE / Math.min(canvas.width, canvas.height));
  const half = scaled(canvas, by / 2);
  return inPixels({ width: 2 * half.width, height: 2 * half.height });
}
