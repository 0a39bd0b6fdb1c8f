import { installBridge, type BridgeShape } from "./bridge";
import { REST_HEADER } from "../requests/body";
import { keepInPlace } from "./keep-in-place";
import { installPort } from "./port";
import { addressPattern, installSchemeUrls } from "./scheme-urls";
import { parcels } from "./values";

export interface PageScriptOptions {
  /** Names that no page script can guess. */
  names: { binding: string; port: string };
  inline: number;
  schemes: string[];
  bridge?: BridgeShape;
  asksToClose: boolean;
}

/** What runs in every document before the page's own scripts. Only a window's own document gets a way to the shell. */
export function pageScript({ names, inline, schemes, bridge, asksToClose }: PageScriptOptions): string {
  return `(() => {
    ${schemeScript(schemes)}
    if (globalThis.top !== globalThis) return void delete globalThis[${text(names.binding)}];
    const port = (${installPort})((${parcels})(), ${text(names)}, ${inline});
    (${keepInPlace})(port, ${asksToClose});
    ${bridge ? `(${installBridge})(port, ${text(bridge)});` : ""}
  })()`;
}

/** What workers run first, too. */
export function schemeScript(schemes: string[]): string {
  return schemes.length > 0 ? `(${installSchemeUrls})(${text(schemes)}, ${text(addressPattern(schemes))}, ${text(REST_HEADER)});` : "";
}

const text = (value: unknown) => JSON.stringify(value);
