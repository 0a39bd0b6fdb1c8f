/** The design document: pages of canvas objects as JSON, with the shop's own fields under the `zun` prefix. */

/** "assets/images/<sha256>.<ext>" or "assets/fonts/<sha256>.<ext>": the hash alone identifies the file. */
export type AssetRef = string;

/** "zunFont" and 24 hexadecimal digits: one font file, whatever design names it. */
export type ManagedFontId = string;

export type PrintUnit = "in" | "cm" | "mm";

export interface Size {
  width: number;
  height: number;
}

/** The physical, trimmed size; in "px" the pixels of a design for the screen that is edited smaller. */
export interface PrintSize extends Size {
  unit: PrintUnit | "px";
}

/** Guide lines in canvas pixels; `unit` is only a label. */
export interface DesignGrid {
  v: number[];
  h: number[];
  unit?: string;
}

export interface DesignMusic {
  /** An `AssetRef`, or a remote URL while the file has not been downloaded. */
  url: string;
  name?: string;
  mime_type?: string;
  /** Seconds. */
  total_time?: number;
  /** Seconds into the track at which playback begins. */
  start_time?: number;
}

/** One canvas object as the engine serialises it; only the keys that this package reads are named. */
export interface ElementRecord {
  type?: string;
  id?: string;
  objects?: ElementRecord[];
  fontFamily?: string;
  src?: string;
  videoSrc?: string;
  spriteSrc?: string | null;
  width?: number;
  height?: number;
  scaleX?: number;
  scaleY?: number;
  [key: string]: unknown;
}

export interface DesignPage {
  /** Counted from 1. */
  page_num: number;
  /** The first is drawn first. */
  elements: ElementRecord[];
  background: string | null;
  backgroundImage?: ElementRecord | null;
  /** "effect1" to "effect4". */
  effect?: string;
  /** Seconds; a page without it plays for 3. */
  time?: number;
}

export interface DesignDocument {
  name: string;
  /** The editing canvas in pixels; every position and size of an element is in these. */
  width: number;
  height: number;
  unit: string;
  dpi: number;
  bleed?: boolean;
  /** Inches on each side. */
  bleed_value?: number;
  pages: DesignPage[];
  fonts?: Record<ManagedFontId, AssetRef>;
  print?: PrintSize;
  type?: string;
  video?: boolean;
  grid?: DesignGrid;
  music?: DesignMusic | null;
}

/** The version of documents and packages that this build writes, and the highest it reads. */
export const WENU_FORMAT_VERSION = 1;
