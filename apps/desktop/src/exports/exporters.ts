import type {
  CricutExportResult, ImageExportResult, PageDesign, PdfExportOptions, PdfExportResult, SvgExportOptions, SvgExportResult,
  VideoExportResult, VideoProgress,
} from "@wenucraft/bridge";
import type { Shell } from "@wenucraft/desktop-shell";
import type { Vault } from "@wenucraft/vault";
import type { SvgUse } from "../renderer/svg/to-svg";
import type { ExportTarget } from "./export-files";

/** What every exporter is given: the design as pages hold it, and the page that draws it in an invisible window. */
export interface ExportJob {
  shell: Shell;
  doc: PageDesign;
  rendererHtml: string;
}

export interface PdfJob extends ExportJob {
  outFile: string;
  vaultRoot: string;
  options: PdfExportOptions & { /** The design's own bleed when left out. */ bleedInches?: number };
}

export interface SvgJob extends ExportJob {
  outFile: string;
  vaultRoot: string;
  options: SvgExportOptions;
  /** Font families whose text is drawn as shapes. */
  outlineFonts: string[];
  /** "file" when left out. */
  use?: SvgUse;
}

type FolderJob = ExportJob & ExportTarget;

export interface ImageJob extends FolderJob {
  format: "png" | "jpeg";
  dpi?: number;
  scale?: number;
  fullSize?: boolean;
  quality?: number;
  transparent?: boolean;
  pages?: string;
}

export interface VideoJob extends FolderJob {
  audio?: boolean;
  route?: string;
  onProgress?: (progress: VideoProgress) => void;
}

export interface CricutJob extends FolderJob {
  vaultRoot: string;
  mode: "print" | "cut";
  pages?: string;
}

export interface CoverJob {
  shell: Shell;
  vault: Vault;
  ids: string[];
  resolve: (id: string) => PageDesign | null;
  rendererHtml: string;
  /** Told of each design in turn, whether it has its cover now. */
  onCover?: (id: string, isMade: boolean) => void;
}

export interface CoverResult {
  made: number;
  failed: number;
}

/** The request adds the folder that was written. */
type Result<T> = Promise<Omit<T, "outDir">>;

export interface Exporters {
  exportDesignPdf(job: PdfJob): Result<PdfExportResult>;
  exportDesignImages(job: ImageJob): Result<ImageExportResult>;
  exportDesignSvg(job: SvgJob): Result<SvgExportResult>;
  exportDesignVideo(job: VideoJob): Result<VideoExportResult>;
  exportForCricut(job: CricutJob): Promise<CricutExportResult>;
  generateCovers(job: CoverJob): Promise<CoverResult>;
}
