import { mkdir, writeFile } from "node:fs/promises";
import type { ImagePageReport } from "@wenucraft/bridge";
import { fullPixels, MAX_PICTURE_SIDE, printInches, rasterScaleForDpi, type Size } from "@wenucraft/design-format";
import { replaceFile } from "../files/replace-file";
import { exportFiles } from "./export-files";
import type { Exporters, ImageJob } from "./exporters";
import { parsePageRange } from "./page-range";
import { withDensity } from "./print-density";
import { bytesOfDataUrl, windowSizeFor, withRenderWindow } from "./render-window";

const RASTERIZE = { ms: 120_000, label: "rasterize" };

/** Writes each chosen page as a file of its own; those written before a page fails stay. */
export const exportDesignImages: Exporters["exportDesignImages"] = async (job) => {
  const { doc, format, quality = 0.92, transparent = false } = job;
  if (format !== "png" && format !== "jpeg") throw new Error(`unsupported format ${String(format)}`);
  const selected = parsePageRange(job.pages, doc.pages.length);
  const { multiplier, dpi, size } = resolutionOf(job);
  const { width, height } = size ?? { width: Math.round(doc.width * multiplier), height: Math.round(doc.height * multiplier) };
  const longest = Math.max(width, height);
  if (longest > MAX_PICTURE_SIDE) throw new Error(`${longest} px is larger than the ${MAX_PICTURE_SIDE} px limit — choose a lower resolution`);

  const files = exportFiles(job, format === "jpeg" ? "jpg" : "png", doc.pages.length > 1 ? selected : undefined);
  await mkdir(job.outDir, { recursive: true });
  return withRenderWindow(job, windowSizeFor(doc), async (render) => {
    const pages: ImagePageReport[] = [];
    for (const [position, index] of selected.entries()) {
      const page = index + 1;
      await render.drawPage(doc, index);
      const url = await render.call("rasterize", [multiplier, format, quality, transparent, 0, size], RASTERIZE).catch((reason: Error) => {
        throw new Error(`page ${page}: ${reason.message}`);
      });
      const drawn = bytesOfDataUrl(url);
      if (drawn.length === 0) throw new Error(`page ${page} rendered empty`);
      const picture = dpi ? withDensity(drawn, format, dpi) : drawn;
      await replaceFile(files[position], (unfinished) => writeFile(unfinished, picture));
      pages.push({ page, width, height, bytes: picture.length });
    }
    return { pages, files, multiplier, dpi };
  });
};

interface Resolution {
  multiplier: number;
  dpi: number | null;
  /** Where the multiplier alone would be some pixels off: the canvas has whole pixels, and so not quite the same shape. */
  size?: Size;
}

/** Dots per inch count for designs with a print size, or drawn at their full one. */
function resolutionOf({ doc, dpi = 0, scale, fullSize }: ImageJob): Resolution {
  const forPrint = rasterScaleForDpi(doc, dpi);
  if (forPrint) {
    const { width, height } = printInches(doc)!;
    const size = { width: Math.round(width * dpi), height: Math.round(height * dpi) };
    const multiplier = toFill(size, doc);
    // A canvas from elsewhere can have quite another shape than its print: nothing of it is cut off.
    const spare = Math.max(doc.width - size.width / multiplier, doc.height - size.height / multiplier);
    return spare < 2 ? { multiplier, dpi, size } : { multiplier: forPrint, dpi };
  }
  const size = fullSize && fullPixels(doc);
  if (size) return { multiplier: toFill(size, doc), dpi: dpi || null, size };
  return { multiplier: Number(scale) || 1, dpi: null };
}

const toFill = (size: Size, canvas: Size): number => Math.max(size.width / canvas.width, size.height / canvas.height);
