import { REST_HEADER } from "../requests/body";
import { tellBackground } from "./background";
import { colourChooser } from "./colour-chooser";
import { installBridge, type BridgeShape } from "./bridge";
import { keepInPlace } from "./keep-in-place";
import { ownKeys } from "./keys";
import { menus } from "./menu";
import { messageBoxes } from "./message-box";
import { installPort } from "./port";
import { addressPattern, installSchemeUrls } from "./scheme-urls";
import { installSurface } from "./surface";
import { parcels } from "./values";
import { waiting } from "./waiting";

export interface PageScriptOptions {
  /** Names that no page script can guess. */
  names: { binding: string; port: string };
  inline: number;
  schemes: string[];
  bridge?: BridgeShape;
  /** Null in windows that nobody sees. */
  visible: VisibleLook | null;
}

export interface VisibleLook {
  /** Of menus and boxes. */
  styles: string;
  /** The address of a picture, which the desktop shows for the window. */
  icon: string | null;
}

/** What runs in every document before the page's own scripts. Only a window's own document gets a way to the shell. */
export function pageScript({ names, inline, schemes, bridge, visible }: PageScriptOptions): string {
  return `(() => {
    ${schemeScript(schemes)}
    if (globalThis.top !== globalThis) return void delete globalThis[${text(names.binding)}];
    const port = (${installPort})((${parcels})(), ${text(names)}, ${inline});
    (${keepInPlace})(port, ${visible !== null});
    ${visible ? `
      const surface = (${installSurface})(${text(visible.styles)});
      (${ownKeys})(port, surface);
      (${tellBackground})(port);
      ${visible.icon ? `(${showIcon})(${text(visible.icon)});` : ""}
      port.draws({ messageBox: (${messageBoxes})(surface), menu: (${menus})(surface), wait: (${waiting})(port, surface), chooser: (${colourChooser})(port) });` : ""}
    ${bridge ? `(${installBridge})(port, ${text(bridge)});` : ""}
  })()`;
}

/** What workers run first, too. */
export function schemeScript(schemes: string[]): string {
  return schemes.length > 0 ? `(${installSchemeUrls})(${text(schemes)}, ${text(addressPattern(schemes))}, ${text(REST_HEADER)});` : "";
}

/** Runs in pages, as text: it may use nothing from outside itself. */
function showIcon(address: string): void {
  addEventListener("DOMContentLoaded", () => document.head.append(Object.assign(document.createElement("link"), { rel: "icon", href: address })));
}

const text = (value: unknown) => JSON.stringify(value);
