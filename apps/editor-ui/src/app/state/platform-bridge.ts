import { InjectionToken } from "@angular/core";
import type { WenuBridge } from "@wenucraft/bridge";

declare global {
  /** The host's bridge; absent outside the desktop app. */
  var wenu: WenuBridge | undefined;
}

/** What the editor asks of its host. A feature begins by adding its members here; screens hide what is missing. */
const MEMBERS = [
  "currentSession", "signIn", "signOut",
  "listDesigns", "countDesigns", "createDesign", "renameDesign", "duplicateDesign", "deleteDesign", "designTags", "allTags",
  "importDesigns", "onImportProgress", "exportDesign", "listAssets", "reclaimAssets",
  "loadDesign", "saveDesign", "dropMissingAssets",
  "writeRecovery", "clearRecovery", "listRecovery", "offerRecovery", "askUnsaved", "setEditorDirty", "closeNow", "onCloseRequested",
  "addImage", "addShape", "addVideo", "addAudio", "addAssetBytes", "storeSprite", "clipboardImage", "listFonts", "addFonts",
  "showContextMenu",
] as const satisfies (keyof WenuBridge)[];

type Member = (typeof MEMBERS)[number];
type Always = "listDesigns" | "loadDesign";

/** The host as the editor sees it: all but two members may be missing, and every caller tests for them. */
export type PlatformBridge = Pick<WenuBridge, Always> & Partial<Pick<WenuBridge, Exclude<Member, Always>>>;

export const PLATFORM_BRIDGE = new InjectionToken<PlatformBridge>("PLATFORM_BRIDGE");

export function provideBridge(host = globalThis.wenu): PlatformBridge {
  if (!host) {
    return {
      listDesigns: () => Promise.resolve([]),
      loadDesign: () => Promise.reject(new Error("No host shell — run this through the desktop app.")),
    };
  }
  const offered = MEMBERS.filter((name) => host[name]);
  return Object.fromEntries(offered.map((name) => [name, forward(host, name)])) as unknown as PlatformBridge;
}

function forward(host: WenuBridge, name: Member) {
  const method = host[name] as (...args: unknown[]) => unknown;
  if (name === "listDesigns" || name === "countDesigns") {
    return (query?: string | null, ...rest: unknown[]) => method.call(host, query ?? "", ...rest);
  }
  return (...args: unknown[]) => method.apply(host, args);
}
