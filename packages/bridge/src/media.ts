export interface AddedPicture {
  ref: string;
  url: string;
  /** The file's name with its extension. */
  name: string;
  mime: string;
  /** The library already held the same bytes. */
  shared: boolean;
  bytes: number;
}

export interface AddedVideo {
  ref: string;
  url: string;
  shared: boolean;
  /** The file's name with its extension. */
  name: string;
  mime: string;
}

export interface AddedShape {
  url: string;
  shared: boolean;
  /** The file's name without its extension. */
  name: string;
}

export interface AddedAudio {
  url: string;
  shared: boolean;
  /** The file's name without its extension. */
  name: string;
  mime: string;
  bytes: number;
}

export interface AddedBytes {
  ref: string;
  url: string;
  shared: boolean;
}

export interface StoredSprite {
  ref: string;
  url: string;
  bytes: number;
}

export interface UsedPicture {
  ref: string;
  url: string;
  mime: string;
}

export interface PictureListRow {
  hash: string;
  /** In lower case, without the dot. */
  ext: string;
  bytes: number;
  /** "upload": added by the person; "design": came with a design. */
  source: string;
  name: string | null;
  url: string;
  /** Names of the designs that use the file. */
  designs: string[];
}

/** A clip or a track. */
export interface MediaListRow extends PictureListRow {
  mime: string;
}

export interface PictureRemoval {
  /** False while designs use the file and the removal was not forced. */
  removed: boolean;
  usedBy: { id: string; name: string }[];
  bytesFreed: number;
}

export interface FontListRow {
  /** The managed font id that documents name. */
  family: string;
  name: string;
  url: string;
  source: string;
  usedBy: number;
}

export interface AddedFont extends FontListRow {
  shared: boolean;
}

export interface ClipboardPicture {
  bytes: Uint8Array;
  ext: "png";
  width: number;
  height: number;
}

export interface AssetListRow {
  hash: string;
  kind: "image" | "font" | "video" | "audio";
  ext: string;
  bytes: number;
  usedBy: number;
  url: string;
  designs: string[];
}

export interface AssetTotals {
  files: number;
  bytes: number;
  /** How often they are used. */
  uses: number;
  /** Bytes that a copy for each use would take on top. */
  saved: number;
}

export interface ReclaimReport {
  deleted: number;
  bytesFreed: number;
}

export interface DroppedAssets {
  /** Elements taken off their pages. */
  dropped: number;
  /** Dead references cleared from elements that stay. */
  cleared: number;
}
