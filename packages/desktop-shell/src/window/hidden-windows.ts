import type { Browser } from "../browser/browser";
import type { WindowOptions } from "../types";
import { BrowserWindows } from "./browser-windows";
import type { BrowserWindow } from "./window";

/** Windows that nobody sees, in a browser of their own: there each draws at full rate. */
export class HiddenWindows extends BrowserWindows {
  override async open(options: WindowOptions): Promise<BrowserWindow> {
    const window = await super.open(options);
    await window.setSize(options.width, options.height);
    return window;
  }

  async openBlank(): Promise<BrowserWindow> {
    const window = await this.open({ visible: false, width: 1, height: 1 });
    await window.loadHtml("");
    return window;
  }

  protected async target(browser: Browser, { width, height }: WindowOptions): Promise<string> {
    // Only the front tab of a window gets frames.
    const { targetId } = await browser.session.send("Target.createTarget", { url: "about:blank", newWindow: true, width, height });
    return targetId;
  }
}
