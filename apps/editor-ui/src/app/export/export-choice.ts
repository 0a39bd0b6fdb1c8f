import type { PdfExportOptions } from "@wenucraft/bridge";

export type ExportFormat = ExportChoice["format"];

/** What the person has asked for. A field that says nothing new is left out. */
export type ExportChoice =
  | ({ format: "pdf" } & PdfExportOptions)
  | { format: "png" | "jpeg"; dpi?: number; scale?: number; fullSize?: boolean; transparent?: boolean; pages?: string }
  | { format: "svg"; pages?: string }
  | { format: "cricut"; mode: CricutMode; pages?: string }
  | { format: "video"; audio: boolean };

export type CricutMode = "print" | "cut";
