/*
 * Gathers the export functions in one object that the compiler checks against Exporters, and
 * passes on the job types, file naming and page ranges, so callers can import from one place.
 */
import { generateCovers } from "./covers/covers";
import { exportForCricut } from "./cutting/export-for-cricut";
import type { Exporters } from "./exporters";
import { exportDesignImages } from "./images";
import { exportDesignPdf } from "./pdf/export-design-pdf";
import { exportDesignSvg } from "./svg/export-design-svg";
import { exportDesignVideo } from "./video/export-design-video";

export const EXPORTERS: Exporters = { exportDesignImages, exportDesignPdf, exportDesignSvg, exportDesignVideo, exportForCricut, generateCovers };

export * from "./export-files";
export * from "./exporters";
export * from "./page-range";
