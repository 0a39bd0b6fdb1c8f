import { spawn } from "node:child_process";
import type { Protocol } from "devtools-protocol";
import type { Browser } from "../browser/browser";
import type { WindowOptions } from "../types";
import { BrowserWindows } from "./browser-windows";

/** Real windows of the desktop, without a browser's controls. */
export class VisibleWindows extends BrowserWindows {
  protected async target(browser: Browser, options: WindowOptions, first: boolean): Promise<string> {
    const isNew = ({ type, url, targetId }: Protocol.Target.TargetInfo) => type === "page" && url.startsWith("data:") && !this.windows.has(targetId);
    const created = browser.session.next("Target.targetCreated", ({ targetInfo }) => isNew(targetInfo));
    created.catch(() => {});
    if (first) {
      const { targetInfos } = await browser.session.send("Target.getTargets");
      const found = targetInfos.find(isNew);
      if (found) return found.targetId;
    } else {
      // Started again with the same profile, the program hands the window to the browser that runs, and ends.
      const flags = this.options.flags(options).filter((flag) => !flag.startsWith("--remote-debugging-pipe"));
      spawn(this.options.program, flags, { stdio: "ignore" }).on("error", () => {});
    }
    return (await created).targetInfo.targetId;
  }

  protected override isStray({ type, url }: Protocol.Target.TargetInfo): boolean {
    return type === "page" && !/^(data|devtools):/.test(url);
  }
}

/** What the window shows until its page is loaded. */
export function firstPage({ title = "", background = [255, 255, 255] }: WindowOptions): string {
  // Until the title is read, the window shows what stands before the question mark.
  return `data:text/html;?,${encodeURIComponent(`<title>${title}</title><body style="background:rgb(${background})">`)}`;
}
