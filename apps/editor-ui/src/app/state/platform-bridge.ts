import { InjectionToken } from "@angular/core";
import { EVENT_CHANNELS, REQUEST_CHANNELS, type WenuBridge } from "@wenucraft/bridge";

declare global {
  /** The host's bridge; absent outside the desktop app. */
  var wenu: WenuBridge | undefined;
}

type Always = "listDesigns" | "loadDesign";
type Member = Exclude<keyof WenuBridge, "pathForFile">;

/** The host as the editor sees it: all but two members may be missing. Every caller tests for them, and hides what can't be done. */
export type PlatformBridge = Pick<WenuBridge, Always> & Partial<Pick<WenuBridge, Exclude<Member, Always>>>;

export const PLATFORM_BRIDGE = new InjectionToken<PlatformBridge>("PLATFORM_BRIDGE");

/** The hash by which the host knows a stored file. */
export const hashIn = (url: string): string | undefined => /[0-9a-f]{64}/.exec(url)?.[0];

export function provideBridge(host = globalThis.wenu): PlatformBridge {
  if (!host) {
    return {
      listDesigns: () => Promise.resolve([]),
      loadDesign: () => Promise.reject(new Error("No host shell — run this through the desktop app.")),
    };
  }
  const offered = (Object.keys({ ...REQUEST_CHANNELS, ...EVENT_CHANNELS }) as Member[]).filter((name) => host[name]);
  return Object.fromEntries(offered.map((name) => [name, forward(host, name)])) as unknown as PlatformBridge;
}

function forward(host: WenuBridge, name: Member) {
  const method = host[name] as (...args: unknown[]) => unknown;
  if (name === "listDesigns" || name === "countDesigns") {
    return (query?: string | null, ...rest: unknown[]) => method.call(host, query ?? "", ...rest);
  }
  return (...args: unknown[]) => method.apply(host, args);
}
