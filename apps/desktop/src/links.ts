import { GUIDES_BASE, SUPPORT_EMAIL } from "@wenucraft/bridge";
import type { App } from "./app";
import { ask } from "./dialogs/ask";
import { updateFolder } from "./updates/feed";

/** A link of the page that leads out of the app: only its own few addresses open, in the system's programs. */
export async function openLink(app: App, url: string): Promise<void> {
  if (!isKnown(app, url)) return console.warn(`[ui] refused to open ${url.slice(0, 100)}`);
  try {
    await app.shell.desktop.openAddress(url);
  } catch {
    // Without what follows the "?": that may be a person's letter, and the log is sent along with problems.
    console.warn(`could not open ${url.split("?")[0]}`);
    await ask(app, notOpened(new URL(url))).catch(() => {});
  }
}

/** What the person can do without the program that is missing. */
function notOpened({ protocol, origin, pathname }: URL) {
  const [program, detail] = protocol === "mailto:" ? ["email program", `Write to ${pathname} from wherever you read your email.`] : ["web browser", `The page is ${origin}${pathname}`];
  return { message: `Your ${program} could not be opened.`, detail, buttons: ["OK"] };
}

function isKnown({ description }: App, url: string): boolean {
  // Parsed first: ".." would lead out of the folder that the text seems to name.
  const address = URL.canParse(url) ? new URL(url).href : "";
  const known = [GUIDES_BASE, `mailto:${SUPPORT_EMAIL}`, updateFolder(description)].filter(Boolean);
  return known.some((start) => address.startsWith(start) && /^([/?#]|$)/.test(address.slice(start.length)));
}
