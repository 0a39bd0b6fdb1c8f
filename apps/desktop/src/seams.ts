import type { ContextMenuCommand, ContextMenuState, UnsavedChoice } from "@wenucraft/bridge";

/**
 * Answers given in place of the person's, so that unattended runs meet no dialog and no menu.
 * While one is null the person is asked.
 */
export interface Seams {
  /** Exports go into this folder. */
  forcedExportDir: string | null;
  /** A saved picture or a package goes to this file. */
  forcedExportPath: string | null;
  forcedImportPaths: string[] | null;
  forcedImagePath: string | null;
  forcedVideoPath: string | null;
  forcedShapePath: string | null;
  forcedAudioPath: string | null;
  forcedFontPaths: string[] | null;
  forcedLogPath: string | null;
  forcedUnsavedChoice: UnsavedChoice | null;
  /** "keep" opens what is stored and leaves the kept copy for another time. */
  forcedRecoverChoice: "restore" | "discard" | "keep" | null;
  /** Each menu takes the next answer. */
  forcedContextChoice: (ContextMenuCommand | null)[] | null;
  /** What the menus answered by `forcedContextChoice` were asked with. */
  contextMenuStates: ContextMenuState[];
}

export const noSeams = (): Seams => ({
  forcedExportDir: null,
  forcedExportPath: null,
  forcedImportPaths: null,
  forcedImagePath: null,
  forcedVideoPath: null,
  forcedShapePath: null,
  forcedAudioPath: null,
  forcedFontPaths: null,
  forcedLogPath: null,
  forcedUnsavedChoice: null,
  forcedRecoverChoice: null,
  forcedContextChoice: null,
  contextMenuStates: [],
});
