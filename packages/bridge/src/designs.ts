import type { DesignDocument, PrintSize } from "@wenucraft/design-format";

/** A design as a page holds it: stored files are `wenu://` URLs, and a few keys tell what the page needs beside them. */
export type PageDesign = DesignDocument & {
  id: string;
  /** Managed font id to the font file's URL. */
  fontUrls: Record<string, string>;
  /** The folder of the selection controls' icons. */
  controlIconBase: string;
  /** Where the design came from: "orvane", "local" or unknown. */
  origin: string | null;
  /** References whose files are no longer in the library; absent when none is lost. */
  missingAssets?: string[];
  fontsNotForSharing: string[];
};

export interface LocalProfile {
  userId: string;
  displayName: string;
  provider: "local-profile";
}

export interface ListOptions {
  /** 60 when left out, 500 at most. */
  limit?: number;
  offset?: number;
}

export interface DesignListRow {
  id: string;
  name: string;
  width: number;
  height: number;
  pageCount: number;
  origin: string | null;
  importedAt: string;
  /** The matched words inside the artwork; null when the list is no search. */
  snippet: string | null;
  cover: string | null;
}

export interface NewDesign {
  name?: string;
  width: number;
  height: number;
  unit?: string;
  dpi?: number;
  print?: PrintSize | null;
  video?: boolean;
}

export interface SaveReport {
  /** False when the library no longer has the design: nothing was stored. */
  saved: boolean;
  bytes: number;
}

/** Only `removed` is there when the person declined. */
export interface DesignRemoval {
  removed: boolean;
  assetsDeleted?: number;
  assetsKept?: number;
  bytesFreed?: number;
}

export interface TagCount {
  tag: string;
  count: number;
}

export interface VaultStats {
  designs: number;
  assets: number;
  assetBytes: number;
  dedupSaved: number;
}
