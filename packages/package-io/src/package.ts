import type { AssetRef, DesignDocument, ManagedFontId } from "@wenucraft/design-format";

export interface DesignOrigin {
  /** "orvane" for a design from the shop, "local" for one made in the app. */
  source?: string;
  designId?: string;
  orderId?: string;
}

export interface PackageManifest {
  format: string;
  formatVersion?: number;
  id: string;
  name: string;
  width: number;
  height: number;
  unit: string;
  dpi: number;
  pageCount: number;
  createdAt: string;
  modifiedAt: string;
  generator: string;
  origin?: DesignOrigin;
}

/** Whether a font's file may be passed on. */
export type FontRight = "allowed" | "unknown" | "forbidden";

/** What may be done with a design; it travels with it. */
export interface DesignTerms {
  /** "unspecified", "forbidden" or whatever a package from elsewhere says. */
  resale?: string;
  author?: string;
  notes?: string;
  fontRedistribution?: Record<ManagedFontId, FontRight>;
}

/** A package in memory. */
export interface PackageContents {
  manifest: PackageManifest;
  document: DesignDocument;
  license?: DesignTerms;
  /** Every file by its entry's name, which is the reference that the document holds. */
  assets: Map<AssetRef, Uint8Array>;
  thumbnails: Map<string, Uint8Array>;
}

/** A package that can't be read, or one of a format or version that this build doesn't read. */
export class WenuFormatError extends Error {
  override name = "WenuFormatError";
}
