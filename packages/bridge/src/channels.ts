import type { WenuEvents, WenuRequests } from "./bridge";

/** Request method to channel, in the order in which the page's bridge lists them. */
export const REQUEST_CHANNELS = {
  currentSession: "auth:current",
  signIn: "auth:signIn",
  signOut: "auth:signOut",
  listDesigns: "vault:list",
  countDesigns: "vault:count",
  saveLog: "log:save",
  loadDesign: "vault:open",
  exportPdf: "export:pdf",
  exportSvg: "export:svg",
  exportImage: "export:image",
  exportVideo: "export:video",
  exportCricut: "export:cricut",
  revealFile: "shell:reveal",
  saveDesign: "vault:save",
  addImage: "image:add",
  addAudio: "audio:add",
  addShape: "shape:add",
  addVideo: "video:add",
  addAssetBytes: "asset:add-bytes",
  expectDrawings: "drawings:expect",
  listPictures: "pictures:list",
  removePicture: "picture:remove",
  renamePicture: "picture:rename",
  savePicture: "picture:save",
  storeSprite: "sprite:store",
  listClips: "clips:list",
  listMusic: "music:list",
  dropMissingAssets: "design:drop-missing",
  exportObject: "export:object",
  clipboardImage: "clipboard:image",
  dropClipboardImage: "clipboard:drop-image",
  usePicture: "pictures:use",
  listFonts: "fonts:list",
  addFonts: "fonts:add",
  showContextMenu: "menu:context",
  createDesign: "design:create",
  importDesigns: "design:import",
  exportDesign: "design:export",
  renameDesign: "design:rename",
  duplicateDesign: "design:duplicate",
  deleteDesign: "design:delete",
  designTags: "design:tags",
  allTags: "vault:tags",
  listAssets: "assets:list",
  assetTotals: "assets:totals",
  reclaimAssets: "assets:reclaim",
  vaultStats: "vault:stats",
  writeRecovery: "recovery:write",
  clearRecovery: "recovery:clear",
  listRecovery: "recovery:list",
  offerRecovery: "recovery:offer",
  askUnsaved: "dialog:unsaved",
  askDeletePage: "dialog:delete-page",
  setEditorDirty: "editor:dirty",
  closeNow: "app:close-now",
  updateState: "update:state",
  checkForUpdate: "update:check",
  installUpdate: "update:install",
  downloadUpdate: "update:download",
} as const satisfies Record<keyof WenuRequests, string>;

/** Subscription method to event channel. */
export const EVENT_CHANNELS = {
  onImportProgress: "import:progress",
  onCloseRequested: "app:close-requested",
  onExportProgress: "export:progress",
  onUpdateState: "update:state",
  onCoverDrawn: "cover:drawn",
} as const satisfies Record<keyof WenuEvents, string>;

type Requests = typeof REQUEST_CHANNELS;
type Events = typeof EVENT_CHANNELS;

export type RequestChannel = Requests[keyof Requests];
export type EventChannel = Events[keyof Events];

/** What the main process answers on a channel. */
export type Answer<C extends RequestChannel> = {
  [M in keyof Requests]: Requests[M] extends C ? Awaited<ReturnType<WenuRequests[M]>> : never;
}[keyof Requests];

/** What an event carries. */
export type EventPayload<C extends EventChannel> = {
  [M in keyof Events]: Events[M] extends C ? Parameters<Parameters<WenuEvents[M]>[0]>[0] : never;
}[keyof Events];
