import { installBridge, type BridgeShape } from "./bridge";
import { keepInPlace } from "./keep-in-place";
import { installPort } from "./port";
import { parcels } from "./values";

export interface PageScriptOptions {
  /** Names that no page script can guess. */
  names: { binding: string; port: string };
  inline: number;
  bridge?: BridgeShape;
  asksToClose: boolean;
}

/** What runs in every document before the page's own scripts. */
export function pageScript({ names, inline, bridge, asksToClose }: PageScriptOptions): string {
  const data = (value: unknown) => JSON.stringify(value);
  return `(() => {
    if (globalThis.top !== globalThis) return void delete globalThis[${data(names.binding)}];
    const port = (${installPort})((${parcels})(), ${data(names)}, ${inline});
    (${keepInPlace})(port, ${asksToClose});
    ${bridge ? `(${installBridge})(port, ${data(bridge)});` : ""}
  })()`;
}
