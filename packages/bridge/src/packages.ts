export interface ImportProgress {
  /** The file's own name, without its folder. */
  file: string;
  index: number;
  count: number;
  step: "Reading" | "Downloading pictures";
  done: number;
  total: number;
}

export interface ImportedDesign {
  file: string;
  path: string;
  ok: true;
  id: string;
  name?: string;
  assetsAdded: number;
  assetsShared: number;
  bytesSaved: number;
  replaced: boolean;
  /** The design whose place it took, if a person had worked on it: it stays as a copy. */
  kept?: { id: string; name: string };
  /** What a shop export left behind; absent when everything came. */
  missing?: string[];
  /** At least one cover was drawn in this import. */
  covered: boolean;
}

export interface FailedImport {
  file: string;
  path: string;
  ok: false;
  error: string;
  /** Nothing could be downloaded: trying again later may work. */
  retryable: boolean;
}

export type ImportResult = ImportedDesign | FailedImport;

export interface ImportOptions {
  /** The design that a single imported file takes the place of. */
  replaceId?: string;
}

export interface PackageExportReport {
  path: string;
  bytes: number;
  assets: number;
  fonts: number;
  fontWarnings: { font: string; right: string }[];
  fontsOmitted: string[];
  /** Names of the fonts left out. */
  fontsOmittedNames: string[];
  missing: string[];
  selfContained: boolean;
}
