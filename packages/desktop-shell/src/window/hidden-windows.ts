import type { Browser } from "../browser/browser";
import type { WindowOptions } from "../types";
import { BrowserWindows } from "./browser-windows";
import type { BrowserWindow } from "./window";

/** Windows that nobody sees: tabs of a browser of their own, which open sooner than windows. */
export class HiddenWindows extends BrowserWindows {
  override async open(options: WindowOptions): Promise<BrowserWindow> {
    const window = await super.open(options);
    // Its timers keep their pace, as if it were in front. Nothing waits for this: whatever is asked of the window next comes after it.
    Promise.all([window.setSize(options.width, options.height), window.setBackgroundThrottling(false)]).catch(() => {});
    return window;
  }

  async openBlank(): Promise<BrowserWindow> {
    const window = await this.open({ visible: false, width: 1, height: 1 });
    await window.loadHtml("");
    return window;
  }

  protected async target(browser: Browser): Promise<string> {
    const { targetId } = await browser.session.send("Target.createTarget", { url: "about:blank", background: true });
    return targetId;
  }
}
