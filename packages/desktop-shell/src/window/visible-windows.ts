import type { Browser } from "../browser/browser";
import type { WindowOptions } from "../types";
import { BrowserWindows } from "./browser-windows";

/** Real windows of the desktop, without a browser's controls. */
export class VisibleWindows extends BrowserWindows {
  protected async target(browser: Browser): Promise<string> {
    const page = ({ type, url, targetId }: { type: string; url: string; targetId: string }) => type === "page" && url.startsWith("data:") && !this.windows.has(targetId);
    const { targetInfos } = await browser.session.send("Target.getTargets");
    const found = targetInfos.find(page);
    if (found) return found.targetId;
    const { targetInfo } = await browser.session.next("Target.targetCreated", ({ targetInfo }) => page(targetInfo));
    return targetInfo.targetId;
  }
}

/** What the window shows until its page is loaded. */
export function firstPage({ title = "", background = "#fff" }: WindowOptions): string {
  return `data:text/html,${encodeURIComponent(`<title>${title}</title><body style="background:${background}">`)}`;
}
