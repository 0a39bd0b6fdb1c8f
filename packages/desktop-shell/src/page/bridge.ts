import type { BridgeDefinition } from "../types";
import type { PortClient } from "./port";

export type BridgeShape = Omit<BridgeDefinition, "handle">;

/** Gives the page its bridge object. Runs in pages, as text: it may use nothing from outside itself. */
export function installBridge(port: PortClient, { global, methods, events, pathForFile }: BridgeShape): void {
  const bridge: Record<string, unknown> = {};
  for (const [name, channel] of Object.entries(methods)) bridge[name] = (...args: unknown[]) => port.request(channel, args);
  for (const [name, channel] of Object.entries(events)) {
    bridge[name] = (listener: (payload: unknown) => void) => port.subscribe(channel, listener);
  }
  if (pathForFile) bridge[pathForFile] = port.pathOf;
  Object.defineProperty(globalThis, global, { value: Object.freeze(bridge), enumerable: true });
}
