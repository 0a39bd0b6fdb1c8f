import type {
  DesignListRow, DesignRemoval, ListOptions, LocalProfile, NewDesign, PageDesign, SaveReport, TagCount, VaultStats,
} from "./designs";
import type {
  CricutExportOptions, CricutExportResult, ImageExportOptions, ImageExportResult, ObjectExportOptions, ObjectExportResult,
  PdfExportOptions, PdfExportResult, SvgExportOptions, SvgExportResult, VideoExportOptions, VideoExportResult, VideoProgress,
} from "./exports";
import type {
  AddedAudio, AddedBytes, AddedFont, AddedPicture, AddedShape, AddedVideo, AssetListRow, AssetTotals, ClipboardPicture, DroppedAssets,
  FontListRow, MediaListRow, PictureListRow, PictureRemoval, ReclaimReport, StoredSprite, UsedPicture,
} from "./media";
import type { ContextMenuCommand, ContextMenuState } from "./menu";
import type { ImportOptions, ImportProgress, ImportResult, PackageExportReport } from "./packages";
import type { RecoveryListRow, UnsavedChoice } from "./recovery";
import type { UpdateState } from "./updates";

/**
 * Requests of the editor page: each settles with the main process's answer, or rejects with a sentence for the person.
 * A cancelled file dialog answers null. `id` is a design's, `hash` a stored file's SHA-256.
 */
export interface WenuRequests {
  currentSession(): Promise<LocalProfile | null>;
  signIn(displayName: string): Promise<LocalProfile>;
  signOut(): Promise<true>;

  listDesigns(query?: string | null, options?: ListOptions): Promise<DesignListRow[]>;
  countDesigns(query?: string | null): Promise<number>;
  saveLog(): Promise<string | null>;
  loadDesign(id: string): Promise<PageDesign>;

  exportPdf(id: string, options?: PdfExportOptions): Promise<PdfExportResult | null>;
  exportSvg(id: string, options?: SvgExportOptions): Promise<SvgExportResult | null>;
  exportImage(id: string, options?: ImageExportOptions): Promise<ImageExportResult | null>;
  exportVideo(id: string, options?: VideoExportOptions): Promise<VideoExportResult | null>;
  exportCricut(id: string, options?: CricutExportOptions): Promise<CricutExportResult | null>;
  /** Selects the file in the system's file browser. */
  revealFile(path: string): Promise<void>;

  saveDesign(id: string, document: PageDesign): Promise<SaveReport>;

  addImage(id: string): Promise<AddedPicture | null>;
  addAudio(id: string): Promise<AddedAudio | null>;
  addShape(id: string): Promise<AddedShape | null>;
  addVideo(id: string): Promise<AddedVideo | null>;
  addAssetBytes(id: string, bytes: Uint8Array, extension: string, name?: string): Promise<AddedBytes>;
  /** Drawings are being carried here: what they go through first gets ready. */
  expectDrawings(): Promise<void>;
  listPictures(): Promise<PictureListRow[]>;
  removePicture(hash: string, options?: { force?: boolean }): Promise<PictureRemoval>;
  renamePicture(hash: string, name: string): Promise<{ renamed: true }>;
  savePicture(hash: string, extension: string, name?: string): Promise<{ path: string; bytes: number } | null>;
  storeSprite(id: string, png: Uint8Array, name?: string): Promise<StoredSprite>;
  listClips(): Promise<MediaListRow[]>;
  listMusic(): Promise<MediaListRow[]>;
  dropMissingAssets(id: string): Promise<DroppedAssets>;
  exportObject(id: string, options: ObjectExportOptions): Promise<ObjectExportResult | null>;
  clipboardImage(): Promise<ClipboardPicture | null>;
  /** Takes a picture off the system's clipboard; words stay. */
  dropClipboardImage(): Promise<void>;
  /** Links a stored picture to one more design. */
  usePicture(id: string, hash: string): Promise<UsedPicture>;
  listFonts(): Promise<FontListRow[]>;
  addFonts(): Promise<AddedFont[] | null>;

  /** Opens the canvas's menu at the pointer; null when it closed without a choice. */
  showContextMenu(state: ContextMenuState): Promise<ContextMenuCommand | null>;

  createDesign(options: NewDesign): Promise<{ id: string }>;
  /** Without paths the person is asked for files. */
  importDesigns(paths?: string[], options?: ImportOptions): Promise<ImportResult[] | null>;
  exportDesign(id: string): Promise<PackageExportReport | null>;
  renameDesign(id: string, name: string): Promise<boolean>;
  duplicateDesign(id: string): Promise<{ id: string }>;
  deleteDesign(id: string): Promise<DesignRemoval>;
  /** Sets the design's tags when a list is given. */
  designTags(id: string, tags?: string[]): Promise<string[]>;
  allTags(): Promise<TagCount[]>;

  /** The 500 most needless files. */
  listAssets(orphansOnly?: boolean): Promise<AssetListRow[]>;
  /** What all of them come to, however long the list. */
  assetTotals(orphansOnly?: boolean): Promise<AssetTotals>;
  reclaimAssets(): Promise<ReclaimReport>;
  vaultStats(): Promise<VaultStats>;

  /** False when the library has no such design. */
  writeRecovery(id: string, document: PageDesign): Promise<boolean>;
  clearRecovery(id: string): Promise<true>;
  listRecovery(): Promise<RecoveryListRow[]>;
  /** Asks whether to restore unsaved work; null when there is none or it was discarded. */
  offerRecovery(id: string): Promise<PageDesign | null>;
  askUnsaved(name: string): Promise<UnsavedChoice>;
  /** Whether a page with something on it may go: deleting one can't be undone. */
  askDeletePage(number: number): Promise<boolean>;
  setEditorDirty(dirty: boolean): Promise<true>;
  closeNow(): Promise<true>;

  updateState(): Promise<UpdateState>;
  checkForUpdate(): Promise<UpdateState>;
  installUpdate(): Promise<boolean>;
  downloadUpdate(): Promise<void>;
}

/** Each takes a listener and answers a function that detaches it. */
export interface WenuEvents {
  /** Null once the import has finished. */
  onImportProgress(listener: (progress: ImportProgress | null) => void): () => void;
  /** The window was asked to close while there is unsaved work. */
  onCloseRequested(listener: () => void): () => void;
  /** Null when the export has ended, however it ended. */
  onExportProgress(listener: (progress: VideoProgress | null) => void): () => void;
  onUpdateState(listener: (state: UpdateState) => void): () => void;
  /** A cover is drawn after the save that asked for it has been answered: the list may show the design as it was. */
  onCoverDrawn(listener: (drawn: Pick<DesignListRow, "id" | "cover" | "pageCount">) => void): () => void;
}

/** The page's global `wenu`. */
export interface WenuBridge extends WenuRequests, WenuEvents {
  /** The path on disk of a file that was dropped on the page or chosen in it. */
  pathForFile(file: File): string | Promise<string>;
}
