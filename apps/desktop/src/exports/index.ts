import { generateCovers } from "./covers/covers";
import { exportForCricut } from "./cutting/export-for-cricut";
import type { Exporters } from "./exporters";
import { exportDesignImages } from "./images";
import { exportDesignPdf } from "./pdf/export-design-pdf";
import { exportDesignSvg } from "./svg/export-design-svg";
import { exportDesignVideo } from "./video/export-design-video";

/** What this build can export. A request for anything else says so in a sentence. */
export const EXPORTERS: Partial<Exporters> = { exportDesignImages, exportDesignPdf, exportDesignSvg, exportDesignVideo, exportForCricut, generateCovers };

const WORK: Record<keyof Exporters, string> = {
  exportDesignPdf: "export PDF files",
  exportDesignImages: "export pictures",
  exportDesignSvg: "export SVG files",
  exportDesignVideo: "export videos",
  exportForCricut: "export files for a cutting machine",
  generateCovers: "draw covers",
};

export function exporter<Name extends keyof Exporters>(exporters: Partial<Exporters>, name: Name): Exporters[Name] {
  const found = exporters[name];
  if (!found) throw new Error(`This version of Wenucraft can't ${WORK[name]} yet.`);
  return found;
}

export * from "./export-files";
export * from "./exporters";
export * from "./page-range";
