import { GUIDES_BASE, SUPPORT_EMAIL } from "@wenucraft/bridge";
import type { App } from "./app";
import { updateFolder } from "./updates/feed";

/** A link of the page that leads out of the app: only its own few addresses open, in the system's programs. */
export async function openLink(app: App, url: string): Promise<void> {
  if (!isKnown(app, url)) return console.warn(`[ui] refused to open ${url.slice(0, 100)}`);
  try {
    await app.shell.desktop.openAddress(url);
  } catch (error) {
    console.warn(`could not open ${url.slice(0, 100)}: ${(error as Error).message}`);
  }
}

function isKnown({ description }: App, url: string): boolean {
  // Parsed first: ".." would lead out of the folder that the text seems to name.
  const address = URL.canParse(url) ? new URL(url).href : "";
  const known = [GUIDES_BASE, `mailto:${SUPPORT_EMAIL}`, updateFolder(description)].filter(Boolean);
  return known.some((start) => address.startsWith(start) && /^([/?#]|$)/.test(address.slice(start.length)));
}
