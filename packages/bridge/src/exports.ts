import type { Size } from "@wenucraft/design-format";

/** Page texts such as "1,3-5" choose pages; blank or absent means all. */
export interface PdfExportOptions {
  pages?: string;
  bleed?: boolean;
  cropMarks?: boolean;
  /** Id of a paper size; the design's own size when left out. */
  paper?: string | null;
  /** Several copies to a sheet. */
  multiple?: boolean;
  /** False leaves the page colour out. */
  background?: boolean;
}

export interface ImageExportOptions {
  /** "png" when left out. */
  format?: "png" | "jpeg";
  dpi?: number;
  scale?: number;
  /** In the pixels that the design was made for, where its canvas is smaller. */
  fullSize?: boolean;
  transparent?: boolean;
  pages?: string;
}

export interface SvgExportOptions {
  pages?: string;
}

export interface VideoExportOptions {
  /** False leaves the soundtrack out. */
  audio?: boolean;
  /** "webcodecs" asks for the frame-by-frame encoder. */
  route?: string;
}

export interface CricutExportOptions {
  /** "print" when left out. */
  mode?: "print" | "cut";
  pages?: string;
}

export interface ObjectExportOptions {
  /** The encoded picture. */
  bytes: Uint8Array;
  format?: "png" | "jpg";
  /** What the element is called. */
  name?: string;
}

interface Written {
  /** The files written, in page order. */
  files: string[];
  /** The folder of the chosen file. */
  outDir: string;
}

export interface PdfExportResult extends Written {
  pages: {
    page: number;
    route: "vector" | "raster";
    /** Elements of a vector page that went in as pictures. */
    rasterised?: number;
    /** Why a page went in as a picture. */
    reason?: string;
  }[];
  bytes: number;
  /** Copies on a sheet. */
  copies: number;
  rotated: boolean;
  fonts: number;
  fontNames: string[];
  inches: Size;
  /** In inches; `paper` is its label or "the design size". */
  sheet: Size & { paper: string };
  /** In inches. */
  bleed: number;
  /** The page numbers that were exported. */
  exported: number[];
}

export interface ImagePageReport extends Size {
  page: number;
  bytes: number;
}

export interface ImageExportResult extends Written {
  pages: ImagePageReport[];
  multiplier: number;
  dpi: number | null;
}

export interface SvgExportResult extends Written {
  pages: { page: number; bytes: number; /** Library addresses left in the file. */ unresolved: number }[];
  outlinedFonts: string[];
}

export interface VideoExportResult extends Written, Size {
  file: string;
  format: "mp4" | "webm";
  mimeType: string;
  bytes: number;
  route: string;
  valid: boolean;
  seconds: number;
  frames: number;
  fps: number;
  audio: boolean;
  /** The film was to have the design's music, which can't be read. */
  lostMusic: boolean;
}

export interface CricutProblem {
  kind: string;
  message: string;
  count?: number;
  file?: string;
}

export interface CricutExportResult extends Written {
  mode: "print" | "cut";
  inches: Size | null;
  problems: CricutProblem[];
  ok: boolean;
  /** Cut files: the number of paths. */
  paths?: number;
  /** Print then Cut: the pictures written. */
  pages?: ImagePageReport[];
  /** Print then Cut: whether the print size suits the machine. */
  fit?: { fits: boolean; paper: string | null; note: string | null } | null;
}

export interface ObjectExportResult {
  file: string;
  outDir: string;
  bytes: number;
  format: "png" | "jpg";
}

export type ExportResult = PdfExportResult | ImageExportResult | SvgExportResult | VideoExportResult | CricutExportResult;

export interface VideoProgress {
  phase: "preparing" | "recording" | "encoding" | "saving";
  /** Seconds played so far. */
  elapsed: number;
  total: number;
}
