import { GUIDES_BASE, SUPPORT_EMAIL } from "@wenucraft/bridge";
import type { App } from "./app";

/** A link of the page that leads out of the app: only its own few addresses open, in the system's programs. */
export async function openLink(app: App, url: string): Promise<void> {
  if (!isKnown(url)) return console.warn(`[ui] refused to open ${url.slice(0, 100)}`);
  try {
    await app.shell.desktop.openAddress(url);
  } catch (error) {
    console.warn(`could not open ${url.slice(0, 100)}: ${(error as Error).message}`);
  }
}

function isKnown(url: string): boolean {
  // Parsed first: ".." would lead out of the folder that the text seems to name.
  const address = URL.canParse(url) ? new URL(url).href : "";
  return [GUIDES_BASE, `mailto:${SUPPORT_EMAIL}`].some((known) => address.startsWith(known) && /^([/?#]|$)/.test(address.slice(known.length)));
}
